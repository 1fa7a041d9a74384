// Draws the application's own icon: the product's mark on a tile like those of the apps.
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Transformer } from '@napi-rs/image'
import { appIconSvgFor, element, ORVEK_MARK, SVG_NAMESPACE } from '@quendal/icons/app-icons'
import { numberText } from '@quendal/icons/app-icons/markup'
import { ROUNDED_TILE } from '@quendal/icons/app-icons/tile-geometry'
import { pictures } from '@quendal/window-layer/pictures'
import { MAC_CANVAS, MAC_INSET } from '../../main/faces/mac-icon'
import { PROJECT_FOLDER } from '../project'

const SIDES = {
  'build/icons/icon.png': MAC_CANVAS,
  // Twice the size at which pages show it. The engine scales the large one down with jagged edges.
  'shared/icons/welcome-art/icon.generated.png': 296,
}
const COLOR = '#4F55EA'

/** Processors round a gradient differently, and that must not make the file out of date. */
function looksTheSame(one: Uint8Array, other: Uint8Array): boolean {
  const [these, those] = [one, other].map((png) => pictures.decode(png)?.pixels())
  if (!these || these.length !== those?.length) return false
  return these.every((byte, at) => Math.abs(byte - (those[at] ?? 0)) <= 2)
}

function iconSvg(side: number): string {
  const size = (side * (1 - 2 * MAC_INSET) * 100) / ROUNDED_TILE.width
  const margin = numberText((side - size) / 2)
  const icon = appIconSvgFor({ id: 'orvek', color: COLOR, glyph: ORVEK_MARK }, { size, fit: ORVEK_MARK.tile })
  const canvas = { xmlns: SVG_NAMESPACE, width: side, height: side }
  return element('svg', canvas, element('g', { transform: `translate(${margin} ${margin})` }, icon))
}

export default async () => {
  const files = Object.entries(SIDES).map(([path, side]) => {
    // The codec draws a small SVG larger than it is.
    const drawn = Transformer.fromSvg(iconSvg(side)).fastResize({ width: side, height: side }).pngSync()
    const file = join(PROJECT_FOLDER, path)
    const kept = existsSync(file) ? readFileSync(file) : null
    return [path, kept && looksTheSame(kept, drawn) ? kept : drawn] as const
  })
  return Object.fromEntries(files)
}
