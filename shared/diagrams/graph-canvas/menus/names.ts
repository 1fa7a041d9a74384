/*
 * Works out what boxes, lines and notes are called in menus. `text` trims a value and turns
 * whatever isn't a string into an empty one, so the lookups can fall through with `||` to the next
 * source. `menuHeading` uses the same `nameOf` as the entries do, so heading and entries agree on
 * a box's name.
 */
import { isGroupNode, isInfoFrame, isInfoNode, specTypeOf } from '@quendal/diagrams/layouts/node-facts'
import type { Node } from '@xyflow/react'
import type { GraphDetails, MenuHeading, MenuTarget } from './menu'

const LONGEST_NOTE = 40

const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

export const isNote = (node: Node): boolean => isInfoNode(node) && specTypeOf(node) === 'info.note'

/** As the host names the box, or as the box itself does. */
export const nameOf = (node: Node, details: GraphDetails): string =>
  text(details.nameOf?.(node)) || text(node.data.label) || text(node.data.title) || text(node.data.name)

function noteHeading(node: Node): MenuHeading {
  // The first line that isn't blank stands for the note.
  const line = text(node.data.text).split('\n').map(text).find(Boolean)
  if (!line) return { label: 'Note', text: 'Empty note' }
  // Spreading splits by code point, so the cut can't break an emoji's surrogate pair.
  const letters = [...line]
  return {
    label: 'Note',
    text: letters.length > LONGEST_NOTE ? `${letters.slice(0, LONGEST_NOTE - 1).join('')}…` : line,
  }
}

export function menuHeading(target: MenuTarget | undefined, details: GraphDetails = {}): MenuHeading | undefined {
  if (!target || target.kind === 'canvas') return undefined
  if (target.kind === 'edge') return { label: 'Line', text: text(target.edge.label) || 'Connection' }
  const { node } = target
  // Notes are named by their text, so they leave before `nameOf` is asked.
  if (isNote(node)) return noteHeading(node)
  const kind = isGroupNode(node) || isInfoFrame(node) ? 'Frame' : 'Node'
  return { label: details.kindOf?.(node) ?? kind, text: nameOf(node, details) || 'Untitled' }
}
