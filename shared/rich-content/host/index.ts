export {
  announceHostLoader,
  awaitHostLoader,
  HOST_LOADER_MIN_TIMEOUT_MS,
  HOST_LOADER_TIMEOUT_MS,
  type HostLoaderFailure,
  hostLoaderSuspense,
  isHostLoaderSettled,
  type RichContentHostLoader,
  useHostLoaderSettled,
} from './loader'
export { BARE_HOST_ATTRS, warnHostMissing } from './missing'
export { declineCapabilities, registerKindHost } from './register'
export { RemountWhenHostLands } from './remount-when-host-lands'
export {
  getHostStore,
  type HostCapabilities,
  type HostLayer,
  type HostStoreRecord,
  hostStoreVersion,
  readHostCapability,
  readHostLayer,
  subscribeHost,
  useHostCapability,
} from './store'
