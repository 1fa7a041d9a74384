import type { MarkSize } from '../drawing'
import { missingSvg, standInSvg } from '../stand-ins'
import { featureRow, type Naming } from './areas'

/** For a flat or line mark without a drawing: the area's initials, or the missing mark when the id is no area. */
export function undrawnSvg(
  { id, label: title, decorative }: Naming & { readonly id: string },
  variant: 'flat' | 'flatInk',
  size: MarkSize | undefined,
): string {
  const row = featureRow(id)
  return row ? standInSvg({ label: row[0], color: row[2], variant, size, title, decorative }) : missingSvg(id, size)
}
