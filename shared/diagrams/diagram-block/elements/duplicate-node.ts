import { GROUP_KIND, groupsFirst, INFO_KIND } from '../../layouts/node-facts'
import type { DiagramFlowNode } from './elements'

const OFFSET = 36
const ID_LETTERS = 8

const PREFIXES: Readonly<Record<string, string>> = { [GROUP_KIND]: 'g-', [INFO_KIND]: 'note-' }

export interface Duplicated {
  readonly copy: DiagramFlowNode
  /** All boxes, with the copy among them. */
  readonly nodes: readonly DiagramFlowNode[]
}

/** A copy beside the box, with all that it holds itself. What lies in a group stays with the group. */
export function duplicateNode(
  node: DiagramFlowNode,
  nodes: readonly DiagramFlowNode[],
  newId: () => string = () => crypto.randomUUID(),
): Duplicated {
  const { id: _, selected: _selected, measured: _measured, ...kept } = node
  const { type = '', position, data } = node
  const copy: DiagramFlowNode = {
    ...kept,
    id: `${PREFIXES[type] ?? 'n-'}${newId().slice(0, ID_LETTERS)}`,
    selected: false,
    position: { x: position.x + OFFSET, y: position.y + OFFSET },
    data: { ...data, label: type === INFO_KIND || !data.label ? data.label : `${data.label} copy` },
  }
  return { copy, nodes: groupsFirst(type === GROUP_KIND ? [copy, ...nodes] : [...nodes, copy]) }
}
