// A place whose story is told in facts. They are collected first, and then built in a fixed order, so that
// their own order means nothing but that of the story.
#pragma once

#include "content/fact.h"
#include "content/outcomes.h"
#include "content/playback.h"
#include "content/props.h"
#include "content/stage.h"
#include "shared/place.h"

class StoryPlace : public Place {
 public:
  using Module::AddSubscriber;
  using Module::game;
  using Module::Get;
  using Module::hub;
  using Module::platform;
  using Module::scene;
  using Place::Place;

  void Init() final;
  // What happens in a place, for whoever only wants to know that: it isn't built.
  static std::vector<std::string> EventsOf(Hub& hub, const std::string& place);
  void Load() override;
  void UseItem(const std::string& item) override;
  void ZoneOpened(const std::string& /*zone*/) override { GoOn(); }
  void ZoneLeft(const std::string& zone) override;
  void ZoneClosed(const std::string& /*zone*/) override { GoOn(); }
  void PreClose() override { ZoneLeft(""); }
  void ShowSolved(const std::string& event) override;

  // --- What facts are made of
  Props props{*this};
  Outcomes outcomes{*this};
  Stage stage{*this};
  Playback playback{*this};

  std::string Own() const;                           // "agency"
  std::string Where(const std::string& zone) const;  // the zone, or the place itself
  // The object of a zone: "zz_desktop"; or a minigame that belongs to the room: "mg_mgstar". "": the place
  // itself.
  std::string ObjectOf(const std::string& zone) const;
  std::string Gate(const std::string& zone) const;
  std::map<std::string, std::string> ways_on;  // from one zone into another, by what is pressed for it
  // A room is its own view.
  virtual std::string View() const { return name; }
  virtual void Locate(Hint& hint, const std::string& zone) const;

  // The time from the last of some events to another one, if there is one.
  bool IsNow(const Names& after, const Name& until) const;
  // The player looks into that zone, or with "" at the place itself.
  bool IsSeen(const std::string& zone) const;
  void Do(const std::string& event);                 // unless it is done
  void GoOn();                                       // with what is due, if the player is where it happens
  void TellWhatIsMissing();                          // for what is to be done here next
  bool TellWhatIsMissing(const std::string& event);  // for it, if that can be said
  Fact* DueAt(Point at) const;              // what can be done there as soon as the player has what it needs
  void GlowWith(const std::string& event);  // where else its group waits for something
  std::vector<std::string> LaidOn(const std::string& picture) const;  // by what has happened
  virtual void PlayAmbience() {}
  bool BeginsWithFilm() const;
  bool LookAt(const std::string& thing);  // the story remembers it; true the first time
  // Under a film the place is dark, without its bar, and comes out of that slowly. So nobody sees it who is
  // led on at once.
  void Darken(double seconds = 0) { Shade(0, seconds); }
  void Lighten() { Shade(1, 0.8); }

 protected:
  virtual void Describe() = 0;  // states the facts, in story order
  virtual void Complete() {}    // adds what follows from the kind of place
  virtual void MakeView();
  virtual bool IsShown() const;  // and nothing lies over it, unless its own zones do

  bool CallFor(const std::string& item);  // where it belongs, if that can be seen

  template <class F, class... Parts>
  void Add(Parts&... record) {
    facts_.push_back(std::make_unique<F>(*this, record...));
  }
  void together(const TogetherRecord& record) { outcomes.Together(record); }
  // What the place refers to or has prepared, though the rest of it doesn't exist yet. It is a mistake to
  // leave a name here that does.
  void still_to_come(const Names& names);
  Fact* Find(const std::string& event) const;

 private:
  void Shade(double light, double seconds);
  bool IsInView(std::string object) const;

  std::vector<std::unique_ptr<Fact>> facts_;
};
