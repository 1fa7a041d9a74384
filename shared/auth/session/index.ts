export { readAccessToken, sessionCredentials, sessionCredentials as userCredentials } from '../custody/credentials'
export { SignInError } from '../sign-in-error'
export { getPerson, invalidatePerson } from './person'
export { getSession, heldSession, onSessionChange, refreshSession, updatePerson } from './session'
export {
  installHandedSession,
  installSession,
  type MaybeSignedIn,
  type OAuthRequest,
  type SignedIn,
  signInWithOAuth,
  signInWithOtp,
  signInWithPassword,
  verifyMagicLink,
  verifyOtp,
} from './sign-in'
export { DELIBERATE_SIGN_OUT_KEY, DELIBERATE_SIGN_OUT_WINDOW_MS, endedByDeliberateSignOut, signOut } from './sign-out'
