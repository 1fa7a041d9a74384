export { createKitOpener, type KitOpener, type OpenOptions } from './create-kit-opener'
export type { OpenerHost } from './slot-state'
