// The folder above does not export these rules, so that a page loads them only when it follows links.
export { decideOrganizationLink, type LinkPreferences, type LinkQuestion, type OrganizationLinkOutcome } from './decide'
export { ORGANIZATION_LINK_MESSAGES, type OrganizationLinkMessages } from './messages'
export { type OrganizationLink, type OrganizationParam, organizationParamOf, parseOrganizationParam } from './param'
export { type LinkedChoice, type LinkedChoiceSources, resolveOrganizationWithLink } from './resolve'
