export type { QuietOpener } from './browser-trip'
export { BuiltSignIn, type BuiltSignInOptions, portBusyLine, type SignInFailure } from './built-sign-in'
export { type BuiltAuthConfig, builtAuthConfig, redirectUri } from './config'
export { type OpenBrowser, openBrowserFor } from './open-browser'
