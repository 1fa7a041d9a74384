export type { LauncherApp } from './bundle-text'
export { Docking } from './docking'
export { type LauncherHost, type MacFacts, macHost, type RunProgram } from './mac-host'
export { MacLaunchers } from './mac-launchers'
