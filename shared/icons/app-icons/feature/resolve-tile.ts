import { ADMIN_TILE_COLOR, adminDrawing } from '../admin-drawings'
import type { AppIconGlyph, MarkSize } from '../drawing'
import type { FeatureRow } from '../families'
import { element, esc, numberText } from '../markup'
import { standInName } from '../stand-ins'
import { ownFit, tileDrawing, tilePercent } from '../tile-geometry'
import { featureDrawing, featureRow, markName, type Naming } from './areas'
import { featureIconPx } from './sizes'
import { BASE_TILE } from './style-sheet'
import { featureMissingSvg, featureStandInSvg, featureTileSvg } from './tile-svg'

export interface FeatureTileOptions extends Naming {
  /** A feature area; with `admin` also an admin drawing. */
  readonly id: string
  /** The dark look, in which the area's colour glows. */
  readonly field?: boolean
  readonly admin?: boolean
  /** A size name, pixels or a CSS length; 1em without one. */
  readonly size?: MarkSize
}

interface FeatureTileParts {
  readonly svg: string
  readonly classes: string
  readonly vars: Readonly<Record<`--fi-${string}`, string | undefined>>
  readonly ink?: 'dark'
  readonly px?: number
  /** The width and height, as a CSS length. */
  readonly box: string
}

function areaOf({ id, admin }: FeatureTileOptions): { row?: FeatureRow; glyph?: AppIconGlyph } {
  const own = admin ? adminDrawing(id) : undefined
  if (own) return { row: [own.label, 'utilities', ADMIN_TILE_COLOR, 1], glyph: own.glyph }
  return { row: featureRow(id), glyph: featureDrawing(id) }
}

/** Where the node lies in the tile. */
function glowPosition(glyph: AppIconGlyph): string {
  const { n } = tileDrawing(glyph, false)
  return ([0, 1] as const).map((axis) => `${numberText(tilePercent(ownFit(glyph, false), n[axis], axis))}%`).join(' ')
}

export function resolveFeatureTile(options: FeatureTileOptions, inline = false): FeatureTileParts {
  const { id, field, admin, size, label: title, decorative } = options
  const { row, glyph } = areaOf(options)
  const px = featureIconPx(size)
  const box = px ? `${px}px` : typeof size === 'string' ? size : '1em'
  const classes = ['qd-fi', !row && 'qd-fi-missing', field && !admin && 'qd-fi-field', admin && row && 'qd-fi-admin']
  const common = { classes: classes.filter(Boolean).join(' '), px, box }
  if (!row) return { ...common, svg: featureMissingSvg(id), vars: {} }

  const [label, , color, , nodeOnDark] = row
  return {
    ...common,
    svg: glyph
      ? featureTileSvg(glyph, px, markName(options, label), inline)
      : featureStandInSvg(label, standInName({ label, title, decorative })),
    vars: admin ? {} : { '--fi-c': color, ...(glyph && { '--fi-g': glowPosition(glyph), '--fi-n': nodeOnDark }) },
    ink: glyph?.darkInk ? 'dark' : undefined,
  }
}

/** The tile as HTML that stands by itself. Only the field, admin, missing and dark-ink looks need the style sheet. */
export function featureTileHtml(options: FeatureTileOptions): string {
  const { svg, classes, vars, ink, box } = resolveFeatureTile(options, true)
  const properties = Object.entries(vars).flatMap(([name, value]) => (value ? `${name}:${value}` : []))
  const style = [...properties, BASE_TILE, `width:${box}`, `height:${box}`].join(';')
  return element('span', { class: classes, 'data-ink': ink, style: esc(style) }, svg)
}
