#pragma once

namespace ludo {

class LobbyMainView;
class NavigationBar;
class SceneObject;

// Builds the cities into the lobby screen: the carousel, the appearance of the first city and the unlocking of the others.
void BuildCities(LobbyMainView& view, NavigationBar& navigationBar);
// Builds the two popups that explain a city. The view's buttons at which they point stay bright while the rest of the screen is dimmed.
void BuildCityPopups(SceneObject& parent, LobbyMainView& view);

}  // namespace ludo
