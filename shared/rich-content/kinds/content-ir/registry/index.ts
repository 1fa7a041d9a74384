export type {
  KindDefinition,
  KindSchemaState,
  TableKindFacet,
  TableKindRead,
  TableKindSource,
} from './kind-definition'
export type { KindView } from './known-kinds'
export {
  getPackageKindRegistry,
  getRegisteredKindView,
  PackageKindRegistry,
} from './package-kind-registry'
