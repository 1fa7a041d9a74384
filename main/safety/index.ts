export { type GuardOptions, guardWindow, remotePagePreferences } from './guard'
export { type OnRefused, openOutside, type SystemBrowser } from './open-outside'
export { frameAllowed, inAppPath, isSafeExternal } from './rules'
