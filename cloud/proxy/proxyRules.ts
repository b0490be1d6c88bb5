import { Kind, type OperationDefinitionNode } from 'graphql';
import type { CloudContext } from '../accounts/cloudContext';

/**
 * Backend operations that the web app may use. The backend trusts the stand-in like any program on this computer. All
 * operations that are missing here are therefore refused.
 *
 * These are refused on purpose:
 * - operations on files of this computer and on readers in the local network
 * - the desktop's own connection to the cloud
 * - the steps of sharing an event, which the stand-in runs after its own checks
 */
const OPEN = new Set(
  `
  getCheckpointsList getCheckpointsRacesAssignationDetailed getSegmentsList getSegmentsByRaceList getGroupsList
  getCompanyAgeGroupsGroupsList getAgeGroupsList newCheckpoint saveCheckpoint saveRaceCourse deleteCheckpoint
  resetCheckpoint newSegment saveSegment deleteSegment newGroup saveGroup deleteGroups newAgeGroup saveAgeGroup
  deleteAgeGroups newAgeGroupsFromList newCompanyAgeGroupsGroup deleteCompanyAgeGroupsGroup
  applyAgeGroupsToParticipants
  getRaceDashboardData getRaceDashboardCompactState getEventDashboardData getEventDashboardCompactState
  getEventDashboardPassingsPage getCheckpointDashboardData getEventDashboardCheckpointLookupPage
  getClassicalRaceProgress getClassicalRaceLiveMapProgress prewarmEventCompactState getEventCompactPrewarmStatus
  getEventMaintenanceStatus
  getEventDevicesList getDevicesPassingsStatisticsByEvent purgeLocalDevicePassings addCloudDevice
  saveCloudDevice removeCloudDevice addFileDevice removeFileDevice
  getEventConfiguration getAutoPublicationStatus getCompanyEvents getLocalUserInfo getStartupSyncDecision
  newEvent cloneEvent saveEventConfiguration watchEvent updatePublication publishEvent
  makeAthletesPublicationWithCore makeProgressPublicationWithCore makeResultsPublicationWithCore
  makeTeamCupPublicationWithCore
  getParticipantInfo getParticipantsList getParticipantsPage getParticipantsRegistrationSummary
  getParticipantPhotoAccess getParticipantRaceDetailState getParticipantLiveTrackingProgress
  getParticipantSwapRankingPreview getCustomFieldsList newParticipant newParticipantsFromList
  saveParticipantInfo deleteParticipantsFromList changeParticipantsStatus resetParticipantsStatusBasedOnPassings
  swapParticipantsBibs changeParticipantsRace applyParticipantDataStyleToParticipants newCustomField
  deleteCustomField
  getPassingsFeed getCheckpointPassingsPage getPassingsByParticipant getPassingsReadElsewhere
  getImportedPassingsStatistics getPassingsStatisticsByEvent getPassingsCount getPexlaActionsFeed
  getPexlaActionsSummary addManualPassingV2 addFloatingPassingV2 addPassingsFromListV2 savePassing
  changePassingsStatus deletePassings reprocessPassingsV2
  getRacesList getRaceInfo newRace newRaceWithSegments saveRace deleteRace resetRace setGunTimeNow
  removeLapsRaceWinner finishTTRace setParticipantAsWinner startRedFlag stopRedFlag deleteRedFlag simulateRace
  pauseRaceSimulation resumeRaceSimulation cancelRaceSimulation
  getResultsByRaceV2 getResultsByRacePage getResultsPanelState getResultsMenuSummary
  getTimeVisualizationByRacePage getPassingsByRaceSegmentPage getTeamCups getTeamCupState getTeamCupsSummary
  saveTeamCup deleteTeamCup
  getEventScreens getChipBibReferenceTablePage getChipBibReferenceSummary getChipBibReferencesByBib
  getChipBibReferenceWarnings getListedChipsOfOtherBibs getChipBibReferenceImportStatus getScreenView
  newEventScreen deleteEventScreen applyChipBibReferenceMutation requestChipBibReferenceImportUpload
  commitChipBibReferenceImport
  realmUpdated realmChanged eventConfigurationUpdated systemNotification passingAdded passingsAdded
  raceDashboardStateUpdated raceUpdated raceReset
  `.match(/\w+/g),
);

/** The stand-in answers these only for the public. A company gets its own records from the backend. */
const PUBLIC_COPIES = new Set(['getEventScreens']);

/** Fragments at the root could hide any field, so they are refused. */
export function isPassedOn(
  { selectionSet }: OperationDefinitionNode,
  { company }: CloudContext,
  isOwn: (field: string) => boolean,
): boolean {
  if (!company) return false;
  const names = selectionSet.selections.map((each) => (each.kind === Kind.FIELD ? each.name.value : null));
  const fields = names.filter((name) => name !== '__typename');
  const isOpen = (name: string | null) =>
    name !== null && OPEN.has(name) && (!isOwn(name) || PUBLIC_COPIES.has(name));
  return fields.length > 0 && fields.every(isOpen);
}
