// What the generators of glyphs and icons read from the icon packages.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { icons } from 'lucide-react'
import type { ReactElement } from 'react'
import { PROJECT_FOLDER } from '../../project'

/**
 * Attribute values are strings, numbers included; whoever measures a shape has to convert them
 * first.
 */
export type Shape = readonly [tag: string, attributes: Readonly<Record<string, string>>]

/**
 * One icon of the set, reduced to plain data that can be written out as JSON.
 */
export interface SetIcon {
  /** The name of the package's component. */
  readonly component: string
  /** The name in its class `glyph-<name>`. */
  readonly name: string
  /**
   * The set's current name comes first, then its other names. This holds even where `name` is one
   * of those others, so a lookup by any of them finds the icon.
   */
  readonly aliases: readonly string[]
  /**
   * In drawing order, without the `key` that React needs for lists.
   */
  readonly shapes: readonly Shape[]
}

/** The own glyphs that repeat a drawing of the set, each with the set's name for that drawing. */
export const COPIED_GLYPHS: Readonly<Record<string, string>> = {
  ...Object.fromEntries(
    [
      'app-window',
      'archive',
      'arrow-down',
      'arrow-down-right',
      'arrow-left',
      'arrow-right',
      'arrow-up',
      'arrow-up-down',
      'arrow-up-right',
      'audio-lines',
      'award',
      'badge-check',
      'ban',
      'bell-off',
      'book-open',
      'book-text',
      'bookmark',
      'bot',
      'boxes',
      'braces',
      'brackets',
      'brain',
      'bug',
      'bug',
      'building-2',
      'calculator',
      'calendar',
      'calendar-days',
      'chart-area',
      'chart-column',
      'chart-line',
      'chart-pie',
      'chart-scatter',
      'check',
      'chef-hat',
      'chevron-down',
      'chevron-left',
      'chevron-right',
      'chevron-up',
      'chevrons-down',
      'chevrons-up',
      'circle',
      'circle-alert',
      'circle-dot',
      'circle-question-mark',
      'circle-x',
      'clipboard-check',
      'clipboard-list',
      'clock',
      'cloud',
      'cloud-off',
      'code',
      'code-xml',
      'coffee',
      'columns-3',
      'compass',
      'copy',
      'corner-down-left',
      'corner-down-right',
      'cpu',
      'crown',
      'database',
      'dollar-sign',
      'download',
      'ellipsis',
      'external-link',
      'eye',
      'eye-off',
      'file',
      'file-braces',
      'file-code',
      'file-pen',
      'file-spreadsheet',
      'file-text',
      'flag',
      'flame',
      'fold-vertical',
      'folder-kanban',
      'folder-up',
      'funnel',
      'gallery-vertical-end',
      'git-branch',
      'git-compare-arrows',
      'globe',
      'grid-2x2',
      'grip-vertical',
      'hammer',
      'hash',
      'heart',
      'house',
      'image',
      'image-off',
      'inbox',
      'info',
      'kanban',
      'layers',
      'layout-dashboard',
      'layout-grid',
      'life-buoy',
      'lightbulb',
      'link-2',
      'list',
      'list-checks',
      'list-plus',
      'list-tree',
      'loader-circle',
      'lock',
      'mail',
      'map',
      'map-pin',
      'maximize-2',
      'medal',
      'menu',
      'merge',
      'message-circle',
      'message-square',
      'messages-square',
      'mic',
      'mic-off',
      'minimize-2',
      'minus',
      'move',
      'music',
      'network',
      'notebook-pen',
      'package-x',
      'palette',
      'paintbrush',
      'panel-left',
      'panel-right-open',
      'panels-top-left',
      'party-popper',
      'pencil',
      'phone',
      'pin',
      'play',
      'plus',
      'presentation',
      'printer',
      'receipt',
      'refresh-cw',
      'reply',
      'rocket',
      'rotate-ccw',
      'rows-3',
      'save',
      'scissors',
      'search',
      'send',
      'server',
      'settings',
      'shapes',
      'shopping-cart',
      'sigma',
      'skip-forward',
      'sliders-horizontal',
      'smartphone',
      'sparkles',
      'square',
      'square-check',
      'star',
      'sticky-note',
      'table',
      'tags',
      'target',
      'terminal',
      'text-align-justify',
      'text-cursor-input',
      'thumbs-up',
      'timer',
      'timer-reset',
      'trash-2',
      'trending-up',
      'triangle-alert',
      'trophy',
      'type',
      'undo-2',
      'unfold-vertical',
      'unlink',
      'upload',
      'user',
      'users',
      'utensils-crossed',
      'video',
      'volume-2',
      'wand-sparkles',
      'webhook',
      'wrap-text',
      'wrench',
      'x',
      'zap',
    ].map((name) => [name, name]),
  ),
  maximize: 'maximize-2',
}

export const GENERATED_NOTE = 'Written by `npm run generate`; change the generator, not this file.'

/**
 * Raises the first character and each one after a hyphen, and drops the hyphens; the rest stays as
 * it is. `arrow-down-right` gives `ArrowDownRight`, and `grid-2x2` gives `Grid2x2`.
 */
export const pascalCase = (name: string) => name.replace(/(?:^|-)(.)/g, (_, first: string) => first.toUpperCase())

/** The element that a package's component draws. Their data is not exported in any other way. */
export function drawingOf<Props>(component: unknown): ReactElement<Props> {
  // A plain component is itself the function; one made with `forwardRef` is an object that holds
  // the function in `render`.
  const draw = typeof component === 'function' ? component : (component as { render: unknown }).render
  // The function is called outside any React render, with empty props and no ref, so a component
  // that uses a hook in its own body would fail here. The element it returns is not rendered any
  // further: callers read the drawing from its props.
  return (draw as (props: object, ref: null) => ReactElement<Props>)({}, null)
}

/**
 * Reads every icon of the set afresh on each call. The names it settles on depend on
 * `COPIED_GLYPHS`, so a change to that list can also change the class names of the set's icons.
 */
export function setIcons(): SetIcon[] {
  return Object.values(icons).map((component) => {
    const { icon } = drawingOf<{ icon: { name: string; aliases?: string[]; node: Shape[] } }>(component).props
    // An icon that was never renamed may come without aliases.
    const aliases = icon.aliases ?? []
    // An alias wins only if `COPIED_GLYPHS` maps it to itself. `maximize` maps to `maximize-2`, so
    // it could never replace the name of that icon. The `key` is taken off each shape because it
    // serves React's lists and is no attribute of the drawing.
    return {
      component: component.displayName ?? pascalCase(icon.name),
      // Where the set has renamed one of our own glyphs, ours stays: style rules select by it.
      name: aliases.find((alias) => COPIED_GLYPHS[alias] === alias) ?? icon.name,
      aliases: [icon.name, ...aliases],
      shapes: icon.node.map(([tag, { key: _, ...attributes }]): Shape => [tag, attributes]),
    }
  })
}

export function licenceOf(packageName: string): string {
  return readFileSync(join(PROJECT_FOLDER, 'node_modules', packageName, 'LICENSE'), 'utf8').trim()
}

/** A module of copied drawings. The `/*!` keeps the licence in the bundles. */
export function copiedModule(origin: string, licence: string, lines: readonly string[]): string {
  // The licence stands inside a block comment, so its text must not contain the closing sign. The
  // lines follow after it, imports first, and the empty last item ends the file with a newline.
  return [`// ${GENERATED_NOTE}`, `/*! Drawings from ${origin}.`, '', licence, '*/', ...lines, ''].join('\n')
}
