// Copies the colour and brand marks that records may name as their icon.
import { CUSTOM_MARK_NAMES } from '@quendal/icons/marks/names'
import type { IconTreeNode } from '@quendal/icons/marks/tree-icon'
import type { ReactElement } from 'react'
import { FaBrave } from 'react-icons/fa6'
import * as colourIcons from 'react-icons/fc'
import { copiedModule, drawingOf, licenceOf } from './icons/sources'

type Shapes = ReactElement<{ children?: Shapes }>[]

const PACKS: Readonly<Record<string, unknown>> = { ...colourIcons, FaBrave }

function nodesOf(shapes: Shapes = []): IconTreeNode[] {
  return shapes.map(({ type, props: { children, ...attr } }) => ({ tag: String(type), attr, child: nodesOf(children) }))
}

/** The package's licence lists every pack it holds; ours names the two that we copy from. */
function licence(): string {
  const [own = '', packs = ''] = licenceOf('react-icons').split('\n---\n')
  const used = packs.split('\n\n').filter((pack) => /^(Font Awesome 6|Flat Color Icons) /.test(pack))
  if (used.length !== 2) throw new Error('The licence of react-icons no longer names both packs.')
  return [own.trim(), ...used].join('\n\n')
}

export default async () => {
  const marks = CUSTOM_MARK_NAMES.map((name) => {
    if (!PACKS[name]) throw new Error(`No icon pack has "${name}".`)
    const { attr, children } = drawingOf<{ attr: object; children: Shapes }>(PACKS[name]).props
    return `  ${name}: ${JSON.stringify({ attr, child: nodesOf(children) })},`
  })
  return {
    'shared/icons/marks/marks.generated.ts': copiedModule('react-icons', licence(), [
      "import type { IconTree } from './tree-icon'",
      '',
      'export const CUSTOM_MARKS: Readonly<Record<string, IconTree>> = {',
      ...marks,
      '}',
    ]),
  }
}
