import { type GroupHead, GroupLabel, groupHeadProps } from './group-parts'

/** The head of a group among cards. */
export function GroupCard(head: GroupHead) {
  const { groupKey, depth = 0 } = head
  return (
    <div
      data-orvek-table-group-card={groupKey}
      {...groupHeadProps(head)}
      style={depth > 0 ? { paddingInlineStart: `${0.75 + 0.75 * depth}rem` } : undefined}
      className="col-span-full min-w-0 py-1.5 data-clickable:cursor-pointer"
    >
      <GroupLabel head={head} showsSelect />
    </div>
  )
}
