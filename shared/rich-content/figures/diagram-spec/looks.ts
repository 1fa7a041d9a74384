/*
 * Fills in the look and the first place of a box where its source left them open. A group gets one
 * fixed look. For other boxes the node type picks colour and icon from a table, though in an org
 * chart the icon comes from the person's texts instead. The place is worked out from nothing but
 * the box's index and the diagram type, so the same list gets the same places each time.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { DiagramColor, DiagramNode, DiagramPoint } from './diagram-spec'
import { type DiagramIcon, iconComponentName } from './icon-names'
import { orgChartIcon } from './org-roles'

const TYPE_LOOKS: Readonly<Record<string, { readonly color: DiagramColor; readonly icon: DiagramIcon }>> = {
  start: { color: 'green', icon: 'circle-check' },
  end: { color: 'red', icon: 'circle-x' },
  decision: { color: 'orange', icon: 'git-branch' },
  process: { color: 'blue', icon: 'settings' },
  data: { color: 'purple', icon: 'database' },
  user: { color: 'indigo', icon: 'users' },
  system: { color: 'slate', icon: 'server' },
  api: { color: 'teal', icon: 'globe' },
  compute: { color: 'yellow', icon: 'cpu' },
  storage: { color: 'pink', icon: 'hard-drive' },
  event: { color: 'cyan', icon: 'clock' },
  entity: { color: 'violet', icon: 'table' },
  gateway: { color: 'amber', icon: 'git-branch' },
}

export type NodeLook = Pick<DiagramNode, 'color' | 'icon' | 'shape' | 'borderStyle' | 'textAlign'>

interface LookedAt {
  readonly diagramType: string
  readonly nodeType: string
  readonly label?: unknown
  readonly description?: unknown
  readonly details?: unknown
  readonly isGroup?: boolean
}

/** How a box looks that doesn't say so itself. */
export function nodeLookDefaults(node: LookedAt): NodeLook {
  if (node.isGroup) {
    return { color: 'auto', icon: 'none', shape: 'rounded', borderStyle: 'dashed', textAlign: 'left' }
  }
  // The type is looked up as it is written: 'Start' with a capital isn't in the table and gets
  // 'auto' and the square.
  const { color, icon } = ownValue(TYPE_LOOKS, node.nodeType) ?? { color: 'auto', icon: 'square' }
  const isPerson = node.diagramType === 'orgchart'
  return {
    color,
    icon: isPerson ? orgChartIcon(node.label, node.description, node.details) : iconComponentName(icon),
    shape: 'rounded',
    borderStyle: 'solid',
    textAlign: isPerson ? 'center' : 'left',
  }
}

const MIND_MAP_RING = 8

/** Where the box stands that doesn't say so itself, until the canvas has arranged the diagram. */
export function defaultNodePosition(index: number, diagramType: string): DiagramPoint {
  // Both count from 0: index 7 in rows of 3 is column 1, row 2.
  const inRowsOf = (count: number) => ({ column: index % count, row: Math.floor(index / count) })
  switch (diagramType) {
    case 'flowchart':
    case 'process':
      return { x: 250, y: 120 * index + 50 }
    case 'orgchart':
    case 'pedigree': {
      const { column, row } = inRowsOf(3)
      return { x: 200 * column + 100, y: 200 * row + 50 }
    }
    case 'mindmap': {
      // The ninth box opens a new ring, 100 further out, instead of landing on the first. Index 10
      // is column 2 of ring 1: a quarter turn at radius 300, so about x 300, y 600.
      const { column, row: ring } = inRowsOf(MIND_MAP_RING)
      const angle = (2 * Math.PI * column) / MIND_MAP_RING
      const radius = 200 + 100 * ring
      return { x: 300 + radius * Math.cos(angle), y: 300 + radius * Math.sin(angle) }
    }
    case 'timeline':
      return { x: 200 * index + 100, y: 200 }
    case 'network': {
      const { column, row } = inRowsOf(4)
      // Odd rows are shifted by 90, half a column, so that boxes don't stand straight below each
      // other. Index 5 is column 1, row 1: x 370, y 220.
      return { x: 180 * column + 100 + 90 * (row % 2), y: 140 * row + 80 }
    }
    case 'system': {
      const { column, row } = inRowsOf(3)
      return { x: 220 * column + 120, y: 160 * row + 100 }
    }
    default: {
      const { column, row } = inRowsOf(3)
      return { x: 200 * column + 100, y: 150 * row + 100 }
    }
  }
}
