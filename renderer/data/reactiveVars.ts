import { makeVar } from '@apollo/client';

/** Changed only by the account operations and the session refresh, which store a changed copy. */
export interface Credentials {
  isAuthenticated: boolean;
  /** Also true while the user is signing up or confirming an account. */
  isAuthenticating: boolean;
  email: string;
  idToken: string;
  accessToken: string;
  refreshToken: string;
  authProvider: AuthProvider | '';
  /** The user must first create a cloud account for this address. */
  accountSetupRequiredEmail: string | null;
  authErrorCode: AuthErrorCode | null;
  authErrorMessage: string | null;
  /** Empty until the user's record is loaded. */
  companyApiToken: string;
  userType: string;
  isPlatformAdmin: boolean;
  name: string;
  lastname: string;
  company: string;
  preferredLanguage: string;
  imageUrl: string;
  /** Empty on the home screen. */
  eventToken: string;
}

export type AuthProvider = 'password' | 'google';

export interface AuthSession extends Pick<Credentials, 'email' | 'idToken' | 'accessToken' | 'refreshToken'> {
  authProvider: AuthProvider;
}

export type AuthErrorCode =
  | 'GOOGLE_EMAIL_OWNERSHIP_PROOF_REQUIRED'
  | 'GOOGLE_SIGN_IN_FAILED'
  | 'ACCOUNT_PROFILE_TIMING_ACTIVE'
  | 'ACCOUNT_PROFILE_UNAVAILABLE'
  | 'CLOUD_PROFILE_UNAVAILABLE'
  | 'TAVIK_CLOUD_ACCOUNT_REQUIRED';

export const signedOutCredentials: Readonly<Credentials> = {
  isAuthenticated: false,
  isAuthenticating: false,
  email: '',
  idToken: '',
  accessToken: '',
  refreshToken: '',
  authProvider: '',
  accountSetupRequiredEmail: null,
  authErrorCode: null,
  authErrorMessage: null,
  companyApiToken: '',
  userType: '',
  isPlatformAdmin: false,
  name: '',
  lastname: '',
  company: '',
  preferredLanguage: '',
  imageUrl: '',
  eventToken: '',
};

export interface WorkspaceTab {
  tabLabel: string;
  /** Identifies what the tab shows. No two open tabs have the same value. */
  tabId: string;
  tabType: string;
  tabProps: Record<string, unknown>;
  /** The number of the tab, as a string. Numbers are never reused. */
  tabIndex: string;
}

/** Values that a screen keeps for its tab, such as a grid's layout. */
export interface WorkspaceTabData {
  tabId: string;
  values: Record<string, unknown>;
}

/** Changed only through `createUiOperations`. */
export interface UiState {
  drawerOpen: boolean;
  activeTabs: WorkspaceTab[];
  activeTabsData: WorkspaceTabData[];
  tabIndex: number;
  /** The `tabIndex` of the visible tab. */
  activeTabIndex: string;
  selectedRoute: string;
  widgetStates: Record<string, Record<string, unknown>>;
  showConfirmationModal: boolean;
  confirmationModalTitle: string;
  confirmationModalDescription: string;
  confirmationModalAction: string;
  showChangeModal: boolean;
  changeModalTitle: string;
  changeModalDescription: string;
  changeModalAction: string;
  changeModalOptions: unknown[];
  showLoginModal: boolean;
  showNewEventModal: boolean;
}

export const initialUiState: Readonly<UiState> = {
  drawerOpen: false,
  activeTabs: [],
  activeTabsData: [],
  tabIndex: 1,
  activeTabIndex: '',
  selectedRoute: '',
  widgetStates: {},
  showConfirmationModal: false,
  confirmationModalTitle: '',
  confirmationModalDescription: '',
  confirmationModalAction: '',
  showChangeModal: false,
  changeModalTitle: '',
  changeModalDescription: '',
  changeModalAction: '',
  changeModalOptions: [],
  showLoginModal: false,
  showNewEventModal: false,
};

export const credentialsVar = makeVar<Credentials>(signedOutCredentials);
export const uiStateVar = makeVar<UiState>(initialUiState);
