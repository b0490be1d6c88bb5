import { authOperations } from '../../data/account/authOperations';
import { credentialsVar } from '../../data/reactiveVars';
import { uiOperations } from '../../tabs/uiState';

/** Opens the event with an empty workspace. Null opens the home screen. */
export async function switchToEvent(eventToken: string | null): Promise<void> {
  await authOperations(credentialsVar).operations.setEventToken(eventToken);
  uiOperations.clearUi();
}
