export { type MarkColors, organizationColor } from './color'
export { ORGANIZATION_MARK_SIZES, OrganizationMark, type OrganizationMarkProps } from './organization-mark'
