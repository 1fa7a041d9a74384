export { createSettingsStamp, type SettingsFamily, type SettingsStamp, serverSettingsStamp } from './stamp'
export { type StampedCache, stampedCache } from './stamped-cache'
