export { createOrganizationContext, type OrganizationContext, workingOrganizationOf } from './context'
export { CUSTODY_PATIENCE_MS } from './loader'
export type {
  CachedOrganizations,
  OrganizationCache,
  OrganizationContextOptions,
  OrganizationLinkOptions,
} from './options'
export { IDLE_ORGANIZATION_SNAPSHOT, type OrganizationSnapshot, type OrganizationStatus } from './snapshot'
