export { chunkKindKeys, readKindsThroughCache } from './cached-reads'
export { ACCESS_REFUSED_CODE, isAccessRefusalError, kindReadErrorCode, kindReadErrorMessage } from './read-errors'
export {
  getKindDataClient,
  hasKindDataClient,
  isMemberReader,
  KindDataSourceMissingError,
  kindDataDb,
} from './source'
