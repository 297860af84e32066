"""Where drawings lie, and where what is made from them is kept."""
import fcntl
from hashlib import sha256
from pathlib import Path

game = Path(__file__).resolve().parents[2]
assets, shared = game / "assets", game / "build/shared"
people = assets / "people"
tools = max(file.stat().st_mtime for file in Path(__file__).parent.glob("[!.]*.py"))


class BrokenDrawing(Exception):
    """Or another file that a picture is made from."""


def read(file):
    try:
        return file.read_text()
    except UnicodeDecodeError as fault:
        raise BrokenDrawing(f"{file.relative_to(game)} isn't UTF-8: {fault}")


def save(data, file):
    """It appears whole or not at all. What was broken off is written over the next time."""
    fresh = file.with_name(f"{file.name}.new")
    file.parent.mkdir(parents=True, exist_ok=True)
    fresh.write_bytes(data)
    fresh.replace(file)


def kept(name, made_of, ending, make):
    """Many drawings show the same room, head or hand, and each process draws some of them: what one has made the others
    take."""
    place = sha256(f"{name}{ending}".encode()).hexdigest()[:16]
    file = shared / f"{place}.{sha256(repr((tools, made_of)).encode()).hexdigest()[:16]}{ending}"
    shared.mkdir(parents=True, exist_ok=True)
    with open(shared / f"{place}.lock", "a") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        if not file.exists():
            data = make()
            for old in shared.glob(f"{place}.*.*"):
                old.unlink()
            save(data, file)
    return file
