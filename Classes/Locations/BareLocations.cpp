// The locations that have nothing of their own to touch.

#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Locations/House/LC_CaveRoom.h"
#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Locations/House/LC_GothicRoom.h"
#include "Classes/Locations/House/LC_Hallway.h"
#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Locations/House/LC_Laboratory.h"
#include "Classes/Locations/House/LC_Library.h"
#include "Classes/Locations/House/LC_LivingQuarters.h"
#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Locations/House/LC_RazoresRoom.h"
#include "Classes/Locations/House/LC_Safari.h"
#include "Classes/Locations/House/LC_SecretTunnel.h"
#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Locations/House/LC_Vault.h"
#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Locations/Island/LC_Beach.h"
#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Locations/Island/LC_Seaplane.h"
#include "Classes/Sessions/Scripts/Room.h"

const SceneLogic<LC_Beach> beachLocation{"BEACH", {"DEFAULT", "STORM_NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Boathouse> boathouseLocation{"BOATHOUSE", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_CastleSuite> castleSuiteLocation{"CASTLE_SUITE", {"DEFAULT", "GLOOMY", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_CaveRoom> caveRoomLocation{"CAVE_ROOM", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Fridge> fridgeLocation{"FRIDGE", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_Garden> gardenLocation{"GARDEN", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
const SceneLogic<LC_GothicRoom> gothicRoomLocation{"GOTHIC_ROOM", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Hallway> hallwayLocation{"HALLWAY", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_Kitchen> kitchenLocation{"KITCHEN", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_Laboratory> laboratoryLocation{"LABORATORY", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_Library> libraryLocation{"LIBRARY", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_LivingQuarters> livingQuartersLocation{"LIVING_QUARTERS", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_MasterSuite> masterSuiteLocation{"MASTER_SUITE", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Overlook> overlookLocation{"OVERLOOK", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
const SceneLogic<LC_RazoresRoom> razoresRoomLocation{"RAZORES_ROOM", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Safari> safariLocation{"SAFARI", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Seaplane> seaplaneLocation{"SEAPLANE", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_SecretTunnel> secretTunnelLocation{"SECRET_TUNNEL", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Security> securityLocation{"SECURITY", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_StarshipSuite> starshipSuiteLocation{"STARSHIP", {"DEFAULT", "NIGHT", "EXPLORATION"}};
const SceneLogic<LC_Vault> vaultLocation{"VAULT", {"DEFAULT", "EXPLORATION"}};
const SceneLogic<LC_WineCellar> wineCellarLocation{"WINE_CELLAR", {"DEFAULT", "EXPLORATION"}};
