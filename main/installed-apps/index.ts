export { type InstalledEntry, isDeadEntry, shownName } from './entry'
export { InstalledApps, type StoreOptions } from './installed-apps'
