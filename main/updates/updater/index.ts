export { compareVersions } from './compare-versions'
export { CONFIGURATION_FILE, engineConfiguration } from './configuration'
export { DesktopUpdater } from './desktop-updater'
export type { UpdateBox, UpdaterHost, UpdaterSettings, UpdateState } from './host'
