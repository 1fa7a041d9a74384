// Which record a link leads to, where the web site shows a record, and what the page around adds to such links.
export {
  configureEntityRefs,
  type EntityAddress,
  type EntityRefHost,
  type EntityType,
  entityRefHost,
  entityRefRegistryVersion,
  hasEntityRefHost,
  isModifiedClick,
  type PeekRequest,
  resolvedEntityRefHost,
  subscribeEntityRefRegistry,
  webAddressOf,
} from './host'
export { type EntityRef, entityRefFromHref, plainLinkText } from './read-link'
export { RECORD_ROUTES, type RecordRoute, recordRouteFor } from './routes'
