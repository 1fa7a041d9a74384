import { textOr } from '@quendal/data/stored-values'
import type { ReactNode } from 'react'
import { fieldLabelOf } from '../pick-or-add'
import { useOptionalRecordsClient, usePagePerson } from '../reads'
import { PublicChoices, publicChoicesOf } from './public-choices'
import { type RelationFieldFacts, targetTablesOf } from './relation'
import { RelationPick, type RelationPickOptions } from './relation-pick'

export interface RelationFieldPickProps extends RelationPickOptions {
  field: RelationFieldFacts
}

const Nothing = ({ children }: { children: ReactNode }) => (
  <p className="wrap-anywhere text-callout text-muted-foreground">{children}</p>
)

/** The entry of a field that points at records: picks them from their table, and adds one by its name. */
export function RelationFieldPick(props: RelationFieldPickProps) {
  const { field } = props
  const client = useOptionalRecordsClient()
  const person = usePagePerson()
  const label = fieldLabelOf(field)
  if (!client) {
    const choices = publicChoicesOf(field)
    if (choices.length > 0) return <PublicChoices {...props} label={label} choices={choices} multi={!!field.multi} />
    return (
      <Nothing>
        This question points at a record in somebody's own data, and a page answered without an account is never allowed
        to search that. Leave it blank — whoever receives your answer will fill it in.
      </Nothing>
    )
  }

  const tableIds = targetTablesOf(field)
  if (tableIds.length === 0) {
    return (
      <Nothing>
        {label} points at records, but it does not say which Table yet, so there is nothing to pick from. A table admin
        sets its target in the field editor.
      </Nothing>
    )
  }
  const viewId = textOr(field.config?.limit_to_view, '')
  const { organizationId, actor } = client.config
  // What was read is for one person, of these tables.
  const key = [person, organizationId, actor?.user_id, field.id, ...tableIds, viewId].join('|')
  const relation = {
    label,
    fieldId: field.id,
    tableIds,
    ...(viewId && { viewId }),
    multi: field.multi === true,
    max: field.relation_max || Number.POSITIVE_INFINITY,
  }
  return <RelationPick key={key} {...props} client={client} relation={relation} />
}
