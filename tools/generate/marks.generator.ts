// Copies the colour and brand marks that records may name as their icon, those of programming languages, and the logos of networks.
import { CUSTOM_MARK_NAMES } from '@quendal/icons/marks/names'
import type { IconTreeNode } from '@quendal/icons/marks/tree-icon'
import type { ReactElement } from 'react'
import { BsChevronBarContract, BsChevronBarExpand, BsFiletypeSql } from 'react-icons/bs'
import { FaBrave, FaLinkedinIn } from 'react-icons/fa6'
import * as colourIcons from 'react-icons/fc'
import * as brandIcons from 'react-icons/si'
import { copiedModule, drawingOf, licenceOf, pascalCase } from './icons/sources'

/**
 * The type is recursive because groups hold further shapes; a shape without children has none in
 * its props.
 */
type Shapes = ReactElement<{ children?: Shapes }>[]

/**
 * The marks that records may name are looked up here by export name. A name that neither pack has
 * gives undefined, which `treeOf` turns into an error.
 */
const PACKS: Readonly<Record<string, unknown>> = { ...colourIcons, FaBrave }

/**
 * The keys are written unquoted into the generated object, so each has to be a valid identifier.
 * An icon from a further pack also needs that pack's name in the licence list of the default
 * export.
 */
const OF_CODE: Readonly<Record<string, unknown>> = {
  JavaScript: brandIcons.SiJavascript,
  TypeScript: brandIcons.SiTypescript,
  Ruby: brandIcons.SiRuby,
  Go: brandIcons.SiGo,
  Rust: brandIcons.SiRust,
  R: brandIcons.SiR,
  Swift: brandIcons.SiSwift,
  Kotlin: brandIcons.SiKotlin,
  Docker: brandIcons.SiDocker,
  GraphQL: brandIcons.SiGraphql,
  SQL: BsFiletypeSql,
  expand: BsChevronBarExpand,
  contract: BsChevronBarContract,
}

/** The icon of each network, by the network's key. */
const PLATFORMS: Readonly<Record<string, unknown>> = {
  linkedin: FaLinkedinIn,
  devto: brandIcons.SiDevdotto,
  ...Object.fromEntries(
    [
      'x',
      'instagram',
      'facebook',
      'youtube',
      'tiktok',
      'github',
      'pinterest',
      'threads',
      'reddit',
      'yelp',
      'google',
      'gitlab',
      'stackoverflow',
      'huggingface',
      'kaggle',
      'hashnode',
      'medium',
      'substack',
      'patreon',
      'behance',
      'dribbble',
      'producthunt',
      'keybase',
      'mastodon',
      'bluesky',
      'twitch',
      'soundcloud',
      'bandcamp',
      'kofi',
      'snapchat',
    ].map((key) => [key, Reflect.get(brandIcons, `Si${pascalCase(key)}`)]),
  ),
}

/**
 * Walks the tree depth first; the default empty list ends the recursion at shapes without
 * children. React keeps `key` out of the props, so unlike in `setIcons` there is none to remove.
 */
function nodesOf(shapes: Shapes = []): IconTreeNode[] {
  return shapes.map(({ type, props: { children, ...attr } }) => ({ tag: String(type), attr, child: nodesOf(children) }))
}

/** The package's licence lists every pack it holds; ours names those that we copy from. */
function licence(...packNames: string[]): string {
  // The package's own licence stands before the `---` line, the list of packs after it, with a
  // blank line between packs.
  const [own = '', packs = ''] = licenceOf('react-icons').split('\n---\n')
  // The space after the name makes it match as a whole, not as the start of a longer word.
  const used = packs.split('\n\n').filter((pack) => packNames.some((name) => pack.startsWith(`${name} `)))
  // Two names with only one entry found give 1 against 2 and stop the run, so drawings are not
  // copied without the licence of their pack.
  if (used.length !== packNames.length) throw new Error(`The licence of react-icons no longer names ${packNames}.`)
  return [own.trim(), ...used].join('\n\n')
}

/**
 * Gives one line of the generated object, indented and with its comma.
 */
function treeOf(name: string, icon: unknown): string {
  // Icons looked up by a computed name arrive as undefined when the pack has no such export.
  // `stackoverflow` is sought as `SiStackoverflow`, for instance. The check comes before
  // `drawingOf`, which would fail on undefined without saying which icon is missing.
  if (!icon) throw new Error(`No icon pack has "${name}".`)
  const { attr, children } = drawingOf<{ attr: { role?: string }; children: Shapes }>(icon).props
  // The `role` that some packs set on their root is left out of the copied tree; the other root
  // attributes stay.
  const { role: _, ...attributes } = attr
  return `  ${name}: ${JSON.stringify({ attr: attributes, child: nodesOf(children) })},`
}

/**
 * `packs` must name the pack of every icon given, since only those licences are copied.
 * `declaration` is the constant's name with its type, and `folder` leads from the generated file
 * to `tree-icon`.
 */
const treesModule = (packs: string[], declaration: string, icons: Readonly<Record<string, unknown>>, folder: string) =>
  copiedModule('react-icons', licence(...packs), [
    `import type { IconTree } from '${folder}/tree-icon'`,
    '',
    `export const ${declaration} = {`,
    ...Object.entries(icons).map(([name, icon]) => treeOf(name, icon)),
    '}',
  ])

/**
 * The first two files lie beside `tree-icon` and import it from `.`; the third lies one folder
 * higher and needs `./marks`. If one icon or licence is missing, the whole generator fails and
 * none of the three is returned.
 */
export default async () => ({
  'shared/icons/marks/code-marks.generated.ts': treesModule(
    ['Simple Icons', 'Bootstrap Icons'],
    'CODE_MARKS: Readonly<Record<string, IconTree>>',
    OF_CODE,
    '.',
  ),
  'shared/icons/marks/marks.generated.ts': treesModule(
    ['Font Awesome 6', 'Flat Color Icons'],
    'CUSTOM_MARKS: Readonly<Record<string, IconTree>>',
    Object.fromEntries(CUSTOM_MARK_NAMES.map((name) => [name, PACKS[name]])),
    '.',
  ),
  'shared/icons/platform-trees.generated.ts': treesModule(
    ['Font Awesome 6', 'Simple Icons'],
    'PLATFORM_TREES: Readonly<Record<string, IconTree>>',
    PLATFORMS,
    './marks',
  ),
})
