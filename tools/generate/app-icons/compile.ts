/*
 * Turns the hand-written drawings into the icons that the generated files are made of. Each source
 * icon takes its family from the list it stands in, has its paths joined and tidied, and is
 * measured by `fitOf` for the normal size and, if it has a small drawing, for that too. The roles
 * of the parts go only into the measuring and are not kept in the glyph.
 */
import { liftOnDark } from '@quendal/icons/app-icons/colors'
import type { AppIconGlyph, Dot, GlyphDrawing, GlyphRow, TileFit } from '@quendal/icons/app-icons/drawing'
import { APP_ICON_FAMILIES, type FamilyId, type FeatureRow } from '@quendal/icons/app-icons/families'
import { glyphParts } from '@quendal/icons/app-icons/tile-geometry'
import { fitOf } from './fits'
import { tidied } from './shapes'
import type { SourceDrawing, SourceIcon, SourceLine, Spot } from './source'

export interface CompiledIcon extends GlyphRow {
  readonly label: string
  readonly family: FamilyId
  readonly fits: readonly [normal: TileFit, small?: TileFit]
  readonly feature: FeatureRow
}

const pathOf = ({ parts }: Pick<SourceDrawing, 'parts'>) => tidied(parts.map(({ path }) => path).join(''))
/**
 * No dots stay undefined and an empty list stays empty. The two differ further on: `[]` is stored,
 * undefined is left out.
 */
const dotsOf = (spots: readonly Spot[] | undefined) => spots?.map(({ at }) => at)

function drawingOf(source: SourceDrawing): GlyphDrawing {
  return { s: pathOf(source), f: dotsOf(source.dots), n: source.node.at }
}

/** Nothing for a drawing of lines and dots alone. */
function rolesOf({ parts, dots = [], node }: SourceDrawing): string | undefined {
  if ([...parts, ...dots, node].every(({ role }) => role === 'i')) return undefined
  // One letter for each piece that `glyphParts` finds, not for each part: a part of role `k` whose
  // path splits in two gives `kk`. The letters of the dots follow, then that of the node, so the
  // order must match the drawing's.
  const ofParts = parts.map(({ role, path }) => role.repeat(glyphParts(path).length))
  return [...ofParts, ...dots.map(({ role }) => (role === 'k' ? 'k' : 'f')), node.role].join('')
}

/**
 * Without parts of its own the line drawing takes the main path, but it never takes over the main
 * dots. A node `[12, 7]` becomes `[12, 7, 2]`, and a dot `[4.5, 9.5]` becomes `[4.5, 9.5, 1]`.
 */
function lineOf({ parts, dots, node: [x, y, width = 2] }: SourceLine, main: GlyphDrawing): GlyphDrawing {
  return { s: parts ? tidied(parts.join('')) : main.s, f: dots?.map((at): Dot => [...at, 1]), n: [x, y, width] }
}

function compileIcon(source: SourceIcon, family: FamilyId): CompiledIcon {
  const { id, label, color, small, bold, line, darkInk } = source
  const ring = family === 'solutions'
  const main = drawingOf(source)
  const glyph: AppIconGlyph = {
    ...main,
    small: small && { s: pathOf(small), f: dotsOf(small.dots), n: small.node?.at },
    // App icons lay the bold drawing over the main one and feature tiles take it alone: both must find the same dots.
    bold: bold && drawingOf({ dots: source.dots && [], ...bold }),
    line: line && lineOf(line, main),
    ring: ring || undefined,
    darkInk,
  }
  // The small drawing comes here spread over the main one, so a node or dots that it leaves out
  // are measured as the main drawing's.
  const fitFor = (drawing: SourceDrawing, use: 'normal' | 'small') =>
    fitOf(drawingOf(drawing), rolesOf(drawing), use, ring)
  // A bold drawing, where there is one, decides the normal fit in place of the main one.
  const normalFit = fitFor(bold ?? source, 'normal')
  const columns = [label, family, color, small ? 3 : 1] as const
  // A colour that needs no lift gets a row of four columns; otherwise the lifted colour is the
  // fifth.
  const lift = liftOnDark(color)
  return {
    id,
    label,
    family,
    color,
    glyph,
    fits: small ? [normalFit, fitFor({ ...source, ...small }, 'small')] : [normalFit],
    feature: lift ? [...columns, lift.toUpperCase()] : columns,
  }
}

/** In the order of the catalogue. */
export function compileIcons(drawings: Readonly<Record<FamilyId, readonly SourceIcon[]>>): CompiledIcon[] {
  // The order of the families comes from `APP_ICON_FAMILIES` and that within a family from its
  // list, so moving a drawing moves its row in the generated files.
  return APP_ICON_FAMILIES.flatMap(({ id }) => drawings[id].map((source) => compileIcon(source, id)))
}
