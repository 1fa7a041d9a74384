/*
 * Draws the mark at the front of an organization chip, or a dashed blank of the same size where
 * there is no organization.
 */
import {
  ORGANIZATION_MARK_SIZES,
  OrganizationMark,
  type OrganizationMarkProps,
} from '@quendal/design-system/organization-mark/organization-mark'
import type { PickerOrganization } from '@quendal/design-system/organization-mark/picker-order'

/**
 * Maps a chip's size to a mark's size; `header` and `mark` share one.
 */
export const ORGANIZATION_CHIP_MARK_SIZE = { form: 'sm', cell: 'xs', header: 'md', mark: 'md' } as const

export type ChipSize = keyof typeof ORGANIZATION_CHIP_MARK_SIZE

interface ChipMarkProps extends Pick<OrganizationMarkProps, 'size'> {
  organization: PickerOrganization
}

export function ChipMark({ organization, size }: ChipMarkProps) {
  // Picks the fields by name, so others on the organization don't reach the mark.
  const { id, name, abbreviation, logoUrl, color, logo } = organization
  return <OrganizationMark {...{ id, name, abbreviation, logoUrl, color, logo, size }} />
}

/** Stands for no organization. */
export function BlankMark({ size }: { size: ChipSize }) {
  // Two lookups: chip size "cell" gives "xs", and that gives the pixels.
  const pixels = ORGANIZATION_MARK_SIZES[ORGANIZATION_CHIP_MARK_SIZE[size]]
  return (
    <span
      data-slot="organization-mark"
      data-mark-blank=""
      aria-hidden
      className="inline-block shrink-0 rounded-[22%] border border-muted-foreground/60 border-dashed"
      style={{ width: pixels, height: pixels }}
    />
  )
}
