import { authOperations } from '../../data/account/authOperations';
import { credentialsVar } from '../../data/reactiveVars';
import { uiOperations } from '../../tabs/uiState';

/** Opens another event, or the home screen for null, with an empty workspace. */
export async function switchToEvent(eventToken: string | null): Promise<void> {
  await authOperations(credentialsVar).operations.setEventToken(eventToken);
  uiOperations.clearUi();
}
