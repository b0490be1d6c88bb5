import type { UserInfo } from '../../renderer/domain/generated/records';
import type { LoadAccount } from './accounts';

const QUERY = `query GetUserInfoByEmail($email: AWSEmail!) {
  getUserInfoByEmail(email: $email) {
    company_api_token user_type is_platform_admin name lastname company preferred_language image_url email last_login
  }
}`;

/** Without a good line the account's stored record has to serve soon. */
const PATIENCE_MS = 5000;

interface Answer {
  data?: { getUserInfoByEmail?: UserInfo | null };
  errors?: { message: string }[];
}

/** Reads an account's record from the cloud service; rejects when it cannot be asked or refuses. */
export const loadCloudAccount =
  (cloudGraphqlUrl: string): LoadAccount =>
  async (email, idToken) => {
    const response = await fetch(cloudGraphqlUrl, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: idToken },
      body: JSON.stringify({ query: QUERY, variables: { email } }),
      redirect: 'error',
      signal: AbortSignal.timeout(PATIENCE_MS),
    });
    const { data, errors } = (await response.json()) as Answer;
    const account = data?.getUserInfoByEmail;
    if (!account) throw new Error(errors?.[0]?.message ?? `The cloud answered ${response.status}`);
    return account;
  };
