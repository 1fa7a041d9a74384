export { type GuardOptions, guardWindow, remotePagePreferences } from './guard'
export { type OnRefused, type Outside, openOutside } from './open-outside'
export { frameAllowed, inAppPath, isSafeExternal } from './rules'
