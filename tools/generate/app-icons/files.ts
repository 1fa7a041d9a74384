/*
 * Makes the text of the generated modules from the compiled icons and returns it by path; it
 * writes nothing itself. Each family gets a module of readable glyph rows, while the feature marks
 * get compact rows in which a value is known by its position alone. Modules with drawings carry
 * the licence of `lucide-react`, the tables of fits and features only the note that they are
 * generated.
 */
import type { AppIconGlyph } from '@quendal/icons/app-icons/drawing'
import { APP_ICON_FAMILIES } from '@quendal/icons/app-icons/families'
import {
  DARK_INK_FLAG,
  RING_FLAG,
  type StoredGlyph,
  type StoredLine,
} from '@quendal/icons/app-icons/feature/stored-rows'
import { copiedModule, GENERATED_NOTE, licenceOf } from '../icons/sources'
import type { CompiledIcon } from './compile'
import { placingOf } from './fits'

const FOLDER = 'shared/icons/app-icons'

const list = (values: readonly unknown[]) =>
  ['[', ...values.map((value) => `  ${JSON.stringify(value)},`), ']'].join('\n')

/**
 * The id goes between the quotes as it is, so it must hold no quote or backslash.
 */
function table(icons: readonly CompiledIcon[], cell: (icon: CompiledIcon) => unknown): string {
  return ['{', ...icons.map((icon) => `  "${icon.id}": ${JSON.stringify(cell(icon))},`), '}'].join('\n')
}

const ownModule = (...lines: string[]) => [`// ${GENERATED_NOTE}`, ...lines, ''].join('\n')
const drawingsModule = (...lines: string[]) => copiedModule('lucide-react, in part', licenceOf('lucide-react'), lines)

/**
 * Cuts only the end of a row. A gap before a later value has to stay, and JSON writes it as
 * `null`: an icon with a bold but no small drawing keeps two of them, so that the bold one remains
 * the eighth value.
 */
function withoutTrailingGaps<Row extends readonly unknown[]>(row: Row): unknown[] {
  return row.slice(0, row.findLastIndex((value) => value !== undefined && value !== null) + 1)
}

/**
 * An empty list of dots is a value, not a gap. The small drawing of `pages` has no node of its own
 * and is stored as path, `null`, `[]`.
 */
const storedDrawing = (drawing: AppIconGlyph['small']) =>
  drawing && withoutTrailingGaps([drawing.s, drawing.n, drawing.f])

function storedGlyph({ glyph: { s, n, f = [], ring, darkInk, small, bold }, fits: [tile, tileSmall] }: CompiledIcon) {
  // The first five values are present in every row, hence `[]` for missing dots. The flags are
  // added into one number, and a `darkInk` of false counts the same as none.
  const head: StoredGlyph = [s, n, f, tile, (ring ? RING_FLAG : 0) + (darkInk ? DARK_INK_FLAG : 0)]
  return withoutTrailingGaps([...head, storedDrawing(small), tileSmall, storedDrawing(bold)])
}

function storedLine({ glyph }: CompiledIcon): StoredLine {
  // An icon without a line drawing stores just a placing for its main glyph, not a second copy of
  // the path.
  if (!glyph.line) return placingOf(glyph)
  const { s, n, f } = glyph.line
  return f ? [s, n, f] : [s, n]
}

/** The catalogue, the fits, the feature table and the rows of the feature marks, all in one order. */
export function catalogueFiles(icons: readonly CompiledIcon[]): Record<string, string> {
  const families = APP_ICON_FAMILIES.map(({ id: family }) => {
    // JSON leaves out the fields of a glyph that are undefined, but keeps a `darkInk` of false.
    // The filter preserves the order of the icons.
    const rows = icons.filter((icon) => icon.family === family).map(({ id, color, glyph }) => ({ id, color, glyph }))
    const content = drawingsModule(
      "import type { GlyphRow } from '../drawing'\n",
      `export const ${family.toUpperCase()}_GLYPHS: readonly GlyphRow[] = ${list(rows)}`,
    )
    return [`${FOLDER}/glyphs/${family}.generated.ts`, content] as const
  })
  // The glyph and line rows carry no id. Only their position ties them to each other and to the
  // feature table, so all must be made from the same `icons`, unfiltered and unsorted.
  return {
    ...Object.fromEntries(families),
    [`${FOLDER}/tile-fits.generated.ts`]: ownModule(
      "import type { TileFit } from './drawing'\n",
      `export const TILE_FITS: Readonly<Record<string, readonly [normal: TileFit, small?: TileFit]>> = ${table(icons, ({ fits }) => fits)}`,
    ),
    [`${FOLDER}/feature-table.generated.ts`]: ownModule(
      "import type { FeatureRow } from './families'\n",
      `export const FEATURE_TABLE: Readonly<Record<string, FeatureRow>> = ${table(icons, ({ feature }) => feature)}`,
    ),
    [`${FOLDER}/feature/rows.generated.ts`]: drawingsModule(
      "import type { StoredGlyph, StoredLine } from './stored-rows'\n",
      `export const GLYPH_ROWS: readonly StoredGlyph[] = ${list(icons.map(storedGlyph))}\n`,
      `export const LINE_ROWS: readonly StoredLine[] = ${list(icons.map(storedLine))}`,
    ),
  }
}
