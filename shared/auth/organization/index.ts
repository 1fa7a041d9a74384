export { type AdminSeat, adminSeatOrganization } from './admin-seat'
export {
  type CachedOrganizations,
  CUSTODY_PATIENCE_MS,
  createOrganizationContext,
  IDLE_ORGANIZATION_SNAPSHOT,
  type OrganizationCache,
  type OrganizationContext,
  type OrganizationContextOptions,
  type OrganizationLinkOptions,
  type OrganizationSnapshot,
  type OrganizationStatus,
  workingOrganizationOf,
} from './context'
export type {
  ActiveOrganizationMembership,
  MembershipRow,
  MyOrganizationChoices,
  OrganizationChoicesRow,
  OrganizationDatabase,
  OrganizationRow,
} from './database'
export {
  AuthDatabaseError,
  isAuthDatabaseError,
  NoActiveOrganizationError,
  type NoOrganizationReason,
  NotAMemberError,
} from './errors'
export {
  defaultHeldOrganization,
  HELD_ORGANIZATION_KEY,
  type HeldOrganization,
  heldOrganizationIn,
  heldOrganizationInMemory,
} from './held'
export {
  type AccountChoices,
  accountOrganizationChoices,
  favoritesFirst,
  type MemberOrganization,
  readOrganizations,
} from './memberships'
export { forgetCachedOrganizations } from './page-cache'
export { type OrganizationBridge, type PageOrganizationSources, pageOrganizationContext } from './page-context'
export {
  isOrganizationForbidden,
  isOrganizationRequiredError,
  type OrganizationAdmission,
  organizationAdmissionOf,
} from './refusals'
export {
  type ChoiceSources,
  chooseWorkingOrganization,
  type OrganizationChoice,
  organizationByRungs,
  type Rung,
} from './rungs'
