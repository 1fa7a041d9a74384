export {
  COMPONENT_READ_RETRY_MS,
  ComponentResolver,
  type ComponentResolverOptions,
  LOOKUP_BOUND_MS,
} from './component-resolver'
export { KindVersions } from './kind-versions'
export type { ViewerLayers } from './layers'
export { type ContentIrRenderHost, ContentIrRenderProvider, useContentIrRender } from './render-provider'
export { COMPONENT_ROLES, type CompiledEntry, type ComponentResolution, type ComponentRole } from './resolution'
