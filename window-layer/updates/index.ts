export { LinuxUpdates, type LinuxUpdatesWorld } from './linux-updates'
