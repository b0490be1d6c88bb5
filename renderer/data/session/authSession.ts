import { credentialsVar } from '../reactiveVars';

/** The ID token to send, or the empty text when nobody is signed in. */
export async function getIdToken(): Promise<string> {
  return credentialsVar().idToken;
}
