/*
 * Offers a context menu on the groups of the answer and works out its sections for the group that
 * was clicked. The host's boundary hands over a target, whose row id is looked up as a node key in
 * the view's tree. The dimension at that node's level and the group's value then decide the title
 * and the items. When the host has no boundary, or no dimension in use can offer anything, the
 * children come back unwrapped.
 */
import type { DrillNode } from '@quendal/data-table/rules/drill/answer-tree'
import { refsText } from '@quendal/data-table/rules/drill/answer-words'
import { findDimension } from '@quendal/data-table/rules/drill/dimensions'
import { groupTitle } from '@quendal/data-table/rules/drill/group-labels'
import { groupValue } from '@quendal/data-table/rules/drill/groups'
import { type TableMenuSection, useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import type { ReactNode } from 'react'
import { toCommandItem } from '../menus/menu-entry'
import type { AnswerContext } from './answer-context'

/**
 * Searches depth first, so nested groups are found as well as outer ones. Should two nodes share a
 * key, the first one met wins.
 */
function nodeOfKey(nodes: readonly DrillNode[], key: string): DrillNode | undefined {
  for (const node of nodes) {
    const found = node.key === key ? node : nodeOfKey(node.children, key)
    if (found) return found
  }
  return undefined
}

function sectionsOf({ view, props, doors: { valueDoors } }: AnswerContext, key: string): readonly TableMenuSection[] {
  const node = nodeOfKey(view.tree?.nodes ?? [], key)
  const ref = node && view.refs[node.level]
  if (!node || ref === undefined) return []
  const dimension = findDimension(props.dimensions, ref)
  const value = groupValue(node.groups, ref)
  const title = groupTitle(props.dimensions, { dim: ref, value }, props.emptyLabel)
  const doors = valueDoors(dimension, value)
  const actions = dimension?.groupActions?.(node.groups) ?? []
  // Without doors the actions become the primary section; with doors the record section takes that
  // place. Whichever has no items is dropped below, so a group with neither gives an empty list.
  const sections: readonly TableMenuSection[] = [
    { id: 'drill-group-actions', title, primary: doors.length === 0, items: actions.map(toCommandItem) },
    { id: 'drill-record', title, primary: true, items: doors.map(toCommandItem) },
  ]
  return sections.filter(({ items }) => items.length > 0)
}

/** Around the answer: what a right click on a group offers. */
export function AnswerContextMenu({
  context,
  tableId,
  children,
}: {
  context: AnswerContext
  tableId: string
  children: ReactNode
}) {
  const { ContextMenuBoundary, resolveEntityDoors } = useOrvekDataTableHost()
  const { props, view } = context
  // Asked of the dimensions alone, before any group is known. An `entity` counts only if the host
  // can resolve doors for it.
  const offers = view.refs.some((ref) => {
    const dimension = findDimension(props.dimensions, ref)
    return dimension?.doorFor || dimension?.groupActions || (dimension?.entity && resolveEntityDoors)
  })
  if (!ContextMenuBoundary || !offers) return children
  return (
    <ContextMenuBoundary
      label={props.exportTitle ?? refsText(props.dimensions, view.refs)}
      sections={(target) => (target.tableId === tableId ? sectionsOf(context, target.rowId) : [])}
    >
      {children}
    </ContextMenuBoundary>
  )
}
