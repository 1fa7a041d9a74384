export { type InstalledEntry, isDeadEntry, MISSING_APP_NAME, shownName } from './entry'
export { InstalledApps, type StoreOptions } from './installed-apps'
