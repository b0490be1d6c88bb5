import type { UserInfo } from '../../renderer/domain/generated/records';
import type { LoadAccount } from '../accounts/accounts';
import type { CloudClient } from './cloudClient';

const QUERY = `query GetUserInfoByEmail($email: AWSEmail!) {
  getUserInfoByEmail(email: $email) {
    company_api_token user_type is_platform_admin name lastname company preferred_language image_url email last_login
  }
}`;

/** Rejects if the cloud is unreachable or refuses the request. */
export const loadCloudAccount =
  (cloud: CloudClient): LoadAccount =>
  (email, idToken) =>
    cloud.request<UserInfo>(QUERY, { email }, { idToken });
