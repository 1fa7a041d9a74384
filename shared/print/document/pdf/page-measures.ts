// Measures that the PDF and the Word file have in common. Lengths are points.
import type { ResolvedImage } from '../export/images/resolve-images'
import type { Orientation } from '../settings/document-settings'
import type { DocumentTree } from '../tree/document-tree'
import { COLUMN_GAP } from './look'

export const LOGO_BOX = { width: 160, height: 72 }

const LONG_TITLE = 120

/** A long title leaves room for what else stands on the cover. */
export const coverTitleSize = (title: string): number => (title.length > LONG_TITLE ? 20 : 30)

/** The picture's size within a box, never larger than it is. */
export function fitted({ width, height }: ResolvedImage, box: { width: number; height: number }) {
  const scale = Math.min(1, box.width / width, box.height / height)
  return { width: width * scale, height: height * scale }
}

/** A page's size as it lies. */
export function pageOf({ settings: { page } }: DocumentTree, orientation: Orientation = page.orientation) {
  const { width, height, margins } = page
  const [wide, high] = orientation === 'landscape' ? [height, width] : [width, height]
  return {
    width: wide,
    height: high,
    textWidth: wide - margins.left - margins.right,
    textHeight: high - margins.top - margins.bottom,
  }
}

/** The points that a section's blocks have beside each other. */
export const columnWidth = (textWidth: number, columns: number): number =>
  (textWidth - COLUMN_GAP * (columns - 1)) / columns
