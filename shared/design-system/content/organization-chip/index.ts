export { ORGANIZATION_CHIP_MARK_SIZE } from './chip-mark'
export { OrganizationChip, type OrganizationChipProps } from './organization-chip'
export type { OrganizationChoices } from './pickable-chip'
