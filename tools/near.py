#!/usr/bin/python3
"""What is very near to us: hands, sleeves and the bride are modelled, not drawn. A drawing says in a line what it
shows, and has nothing else but what is its own; the program of people/model/ draws that when the game is built:

  <svg xmlns="http://www.w3.org/2000/svg" viewBox="-150 -300 400 500" width="400" height="500">
    <!-- Hand: selvane pinches view 20,-30 turn 140 -->
  </svg>

`tools/near.py DRAWING...` tells where things are in it, such as fingertips. A hand is 400 units long; at 0,0 is its
wrist.

  selvane     whose: people/models/selvane.txt tells his build, skin or glove, cuff and sleeve. `selvane_rubber` has on
              what is said there with `when_rubber`
  pinches     one of the postures in people/model/fingers.cpp; `index 40,30,20,5` bends one finger otherwise: its
              three joints, and how far it is spread
  view        from where it is seen: 0,0 shows its back, 180,0 the palm, 90,0 its edge with the thumb near to us, -90,0
              the other; the second number lifts the fingers towards us (positive) or away
  turn        how far it is turned in the picture, against the clock; 0 reaches to the right
  left        the left hand instead of the right one
  gap 12      between the fingers and the thumb: what it holds is that thick
  wrist 20,10 how far the hand is bent back, and towards the thumb
  sleeve 300  how long the sleeve is; 0: none, only the wrist
  only thumb  that part alone (or `fingers`), to be laid over what it holds
  size .8     how large the hand is; with it `moved 0,35` moves its wrist from 0,0
  at 50,70    where what it holds lies, in a picture of 1300 x 700 units, half as large if `size` says nothing else. So
              drawing/arms.py finds its wrist, and gives it an arm
  lamp 135    where the light comes from: 0 is the right, 90 above
  fine 1.5    pixels for a unit, where it is only seen small

  <!-- Sleeve: selvane near wrist 251,488,14 elbow 374,530,30 thick 24,31,33 -->

  selvane     whose coat (`talk_coat` in his text)
  near        from which of its shoulders it comes; none: the elbow is all that one sees of it
  upper       the half between shoulder and elbow, which lies on the body and stays there; else the forearm, which moves
  wrist       where the sleeve ends: across, down and towards us, in units of the portrait; and so the elbow
  thick       half as thick as it is at the wrist, at the elbow and at the shoulder
  size .35    of the hand that comes out of it. The drawing is shown that large
  cuff #fff   what fills its end

  <!-- Bride: head 34,12,-5 body 14 size 1.5 light moon -->

  head        how far it is turned to the right, bowed, and leaned to its left
  body        how far she is turned
  blows 1     how strongly the draught takes her veil along, to the left
  size        units a millimetre; `moved` tells where the place between her eyes lies, if not at 0,0. The ground is at
              -1480
  light       moon: from the left; right; window: from behind her; stone: she is marble, and the moon is on the right
  candle      210,-60,150: where one burns before her, and how far it shines
  only candle what that adds, to be laid over the same drawing without it
  mist .6     from this part of the drawing's height on she dissolves"""
import re
import sys
from pathlib import Path

from drawing.near import drawn_once

for drawing in map(Path, sys.argv[1:] or sys.exit(__doc__)):
    print(drawing.name, re.search("<!-- (box.*?) -->", drawn_once(drawing.resolve()).read_text())[1])
