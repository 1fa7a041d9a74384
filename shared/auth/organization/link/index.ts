// An entry of its own, left out of the folder above: a page loads these rules only when it follows links.
export { decideOrganizationLink, type LinkPreferences, type LinkQuestion, type OrganizationLinkOutcome } from './decide'
export { ORGANIZATION_LINK_MESSAGES, type OrganizationLinkMessages } from './messages'
export { type OrganizationLink, type OrganizationParam, organizationParamOf, parseOrganizationParam } from './param'
export { type LinkedChoice, type LinkedChoiceSources, resolveOrganizationWithLink } from './resolve'
