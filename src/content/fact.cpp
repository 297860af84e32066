/*
 * Tells whether a fact's event is still open, has its parent events done, and belongs to the zone
 * now entered.
 */
#include "content/fact.h"

#include "content/story_place.h"
#include "rules/progress.h"
#include "rules/travel.h"
#include "shared/names.h"

bool Fact::IsDue(const std::string& zone, const std::string& with) const {
  const Progress& progress = place.Get<Progress>();
  return !progress.IsEventDone(event) && progress.IsParentEventsDone(event, with) &&
         GetObjectName(place.Get<Travel>().GetCurrentSubRoom()) == zone;
}
