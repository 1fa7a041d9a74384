/*
 * Joins the glyph rows of the families into one catalogue, in the order of the families, and adds
 * family and label to each. A glyph that the feature table does not know is labelled with its id.
 */
import type { GlyphRow } from './drawing'
import { APP_ICON_FAMILIES, type FamilyId } from './families'
import { FEATURE_TABLE } from './feature-table.generated'
import { GLYPHS_BY_FAMILY } from './glyphs'

export interface AppIconDef extends GlyphRow {
  readonly label: string
  readonly family: FamilyId
}

export const APP_ICONS: readonly AppIconDef[] = APP_ICON_FAMILIES.flatMap(({ id: family }) =>
  GLYPHS_BY_FAMILY[family].map((row) => ({ ...row, family, label: FEATURE_TABLE[row.id]?.[0] ?? row.id })),
)

const BY_ID = new Map(APP_ICONS.map((def) => [def.id, def]))

export function appIconDef(id: string): AppIconDef | undefined {
  return BY_ID.get(id)
}
