export {
  isBundlePath,
  isPagesVersion,
  isSequence,
  PAGE_BRIDGE,
  type PagesPayload,
  verifyPagesManifest,
} from './manifest'
export { PageBundles, type PagesSyncResult } from './page-bundles'
export { type PagesStamp, readStamp, STAMP_FILE } from './stored'
export { unpackBundle } from './unpack'
export { filesUnder, pathInside } from './untar'
