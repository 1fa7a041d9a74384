/*
 * Turns the current arrangement and the host's callbacks into one toolbar group: a menu, followed
 * by the host's extra items. Sections for lines, boxes and branches appear only when their options
 * are given, and the one that ends with the reset always comes last. Nothing is remembered here:
 * check marks come from the options and a press only calls back, so the caller has to build the
 * group again with new values for a mark to move.
 */
import { LAYOUT_PRESETS } from '@quendal/diagrams/layouts/presets'
import { FoldVerticalGlyph, LayoutGridGlyph, RotateCcwGlyph, UnfoldVerticalGlyph } from '@quendal/icons/glyphs'
import type { NodeDensity } from '../names/density'
import type { ToolbarGroup, ToolbarItem, ToolbarRow, ToolbarSection } from '../tools/toolbar'

/** An arrangement of the host's own, beside the presets. */
export interface OwnArrangement {
  /**
   * Shares one list with the ids of the presets, so it should differ from all of them: the label
   * is taken from the first match, but every match would be checked.
   */
  readonly id: string
  readonly label: string
  readonly hint?: string
}

const LINE_SHAPES = [
  { shape: 'bezier', label: 'Curved' },
  { shape: 'straight', label: 'Straight' },
  { shape: 'step', label: 'Square' },
  { shape: 'smoothstep', label: 'Rounded' },
] as const

/**
 * Taken from the list above, so a shape added there is at once allowed in the options and offered
 * in the menu.
 */
type LineShape = (typeof LINE_SHAPES)[number]['shape']

/**
 * `satisfies` rejects a value that is no density, but doesn't demand that each density is listed.
 */
const DENSITIES = [
  { value: 'cards', label: 'Cards', hint: 'Each box with all it shows' },
  { value: 'names', label: 'Names', hint: 'Small boxes with names alone' },
] as const satisfies readonly { value: NodeDensity; label: string; hint: string }[]

/** More levels than this are folded box by box. */
const MOST_LEVELS = 5

/**
 * What a host can add, from the inside out: rows stand just above the reset, sections stand before
 * that last section, and items stand beside the menu in the toolbar.
 */
export interface ArrangeExtras {
  readonly lines?: { readonly shape: LineShape; onChange(shape: LineShape): void }
  readonly extraSections?: readonly ToolbarSection[]
  readonly extraRows?: readonly ToolbarRow[]
  readonly extraItems?: readonly ToolbarItem[]
}

interface ArrangeGroupOptions extends ArrangeExtras {
  readonly arrangement: string
  onArrange(id: string): void
  readonly own?: readonly OwnArrangement[]
  readonly density?: { readonly value: NodeDensity; onChange(density: NodeDensity): void }
  readonly fold?: {
    onExpandAll(): void
    onCollapseAll(): void
    onShowLevels(count: number): void
    readonly levelCount: number
  }
  onReset(): void
}

/** The tools that arrange a graph. */
export function arrangeGroup({
  arrangement,
  onArrange,
  own = [],
  lines,
  density,
  fold,
  extraSections = [],
  extraRows = [],
  extraItems = [],
  onReset,
}: ArrangeGroupOptions): ToolbarGroup {
  const arrangements: readonly OwnArrangement[] = [...own, ...LAYOUT_PRESETS]
  const label = arrangements.find(({ id }) => id === arrangement)?.label ?? 'Arrange'
  // Stays undefined when no lines are given; the tooltip then names the arrangement alone.
  const shape = LINE_SHAPES.find((one) => one.shape === lines?.shape)?.label

  const sections: ToolbarSection[] = [
    {
      label: 'Arrangement',
      rows: arrangements.map(({ id, label, hint }) => ({
        kind: 'choice',
        id,
        label,
        hint,
        checked: id === arrangement,
        onSelect: () => onArrange(id),
      })),
    },
  ]
  if (lines) {
    // The ids of these rows carry a prefix, since they share a menu with arrangements whose ids
    // the host may choose.
    sections.push({
      label: 'Lines',
      rows: LINE_SHAPES.map(({ shape, label }) => ({
        kind: 'choice',
        id: `line-${shape}`,
        label,
        checked: shape === lines.shape,
        onSelect: () => lines.onChange(shape),
      })),
    })
  }
  if (density) {
    sections.push({
      label: 'Boxes',
      rows: DENSITIES.map(({ value, label, hint }) => ({
        kind: 'choice',
        id: `density-${value}`,
        label,
        hint,
        checked: value === density.value,
        onSelect: () => density.onChange(value),
      })),
    })
  }
  if (fold) {
    // One level fewer than there are, since showing the last one too is what "Expand all" does.
    // Four levels give 1, 2 and 3; nine give 1 to 5; a single level gives no such rows.
    const levels = Array.from({ length: Math.min(fold.levelCount - 1, MOST_LEVELS) }, (_, index) => index + 1)
    sections.push({
      label: 'Branches',
      rows: [
        {
          kind: 'action',
          id: 'expand',
          label: 'Expand all',
          icon: <UnfoldVerticalGlyph size={16} />,
          onSelect: fold.onExpandAll,
        },
        {
          kind: 'action',
          id: 'collapse',
          label: 'Collapse all',
          icon: <FoldVerticalGlyph size={16} />,
          onSelect: fold.onCollapseAll,
        },
        ...levels.map(
          (count): ToolbarRow => ({
            kind: 'action',
            id: `levels-${count}`,
            label: count === 1 ? 'Show 1 level' : `Show ${count} levels`,
            onSelect: () => fold.onShowLevels(count),
          }),
        ),
      ],
    })
  }
  // Without a label, and after the host's sections, so that the reset stays the last row of the
  // menu whatever is added.
  sections.push(...extraSections, {
    rows: [
      ...extraRows,
      { kind: 'action', id: 'reset', label: 'Reset layout', icon: <RotateCcwGlyph size={16} />, onSelect: onReset },
    ],
  })
  const menu: ToolbarItem = {
    id: 'layout',
    kind: 'menu',
    label: 'Arrange',
    icon: <LayoutGridGlyph size={16} />,
    tooltip: shape ? `Arrange: ${label}, ${shape}` : `Arrange: ${label}`,
    sections,
  }
  return { id: 'arrange', label: 'Arrange', items: [menu, ...extraItems] }
}
