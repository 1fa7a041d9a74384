import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { isImeKey } from '@quendal/kit/keys'
import { inQuotes } from '@quendal/kit/text-direction'
import { filterCandidates, type RecordsClient, type RecordsError } from '@quendal/records'
import { type ReactNode, useState } from 'react'
import { RefusalLine, RefusalNotice } from '../notices'
import { NAME_NOT_LOADED, NO_ACCESS_NAME, type PickItem, PickOrAdd } from '../pick-or-add'
import { AddressChip } from './address-chip'
import { pickedIdsOf, type Relation, type RelationFieldValue, valueAfterPick } from './relation'
import { tellApartDetails } from './tell-apart'
import { useCandidates } from './use-candidates'
import { useNewRecord } from './use-new-record'
import { useRecordNames } from './use-record-names'
import { nounOf, useTargetTable } from './use-target-table'

const LOADING = 'Loading…'

const Note = ({ children, ...marks }: { children: ReactNode; 'data-relation-view-gone'?: '' }) => (
  <p role="status" className="wrap-anywhere px-3 py-2 text-callout text-muted-foreground" {...marks}>
    {children}
  </p>
)

function NameNewRecord({ noun, busy, onCreate }: { noun: string; busy: boolean; onCreate(name: string): unknown }) {
  const [name, setName] = useState('')
  return (
    <div className="flex items-center gap-2">
      <Input
        autoFocus
        aria-label={`Name the new ${noun}`}
        placeholder={`New ${noun}`}
        autoComplete="off"
        value={name}
        onChange={({ target }) => setName(target.value)}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && !event.repeat && !isImeKey(event)) void onCreate(name)
        }}
      />
      <Button variant="primary" size="sm" disabled={!name.trim() || busy} onClick={() => void onCreate(name)}>
        {busy ? 'Creating…' : 'Create'}
      </Button>
    </div>
  )
}

export interface RelationPickOptions {
  value: unknown
  /** For a single pick, with the record's name where it is known. */
  onChange(value: RelationFieldValue, name?: string): void
  disabled?: boolean
  /** The id of the trigger. */
  id?: string
  className?: string
  allowCreate?: boolean
  /** After a single pick, when the list has closed. */
  onPicked?(): void
  /** It opens at once and hangs on its chips, as in a table's cell. */
  autoOpen?: boolean
  onClose?(): void
  /** Called by Escape when the list opened at once. */
  onCancel?(): void
  /** A record that is never offered, such as the one that is edited. */
  excludeId?: string
  emptyTriggerText?: string
}

interface RelationPickProps extends RelationPickOptions {
  client: RecordsClient
  relation: Relation
}

/** Made anew for another person and for other tables. */
export function RelationPick(props: RelationPickProps) {
  const { client, relation, value, onChange, allowCreate = true, autoOpen = false, excludeId, onPicked } = props
  const { label, tableIds, multi, max } = relation
  const [open, setOpen] = useState(autoOpen)
  const [search, setSearch] = useState('')
  const list = useCandidates(client, relation, open, search)
  const target = useTargetTable(relation, open && (allowCreate || tableIds.length > 1))

  const picked = pickedIdsOf(value)
  const candidates = list.candidates?.filter(({ id }) => id !== excludeId) ?? []
  const { names, learn } = useRecordNames(client, relation.fieldId, [
    ...new Set([...picked, ...candidates.map(({ id }) => id)]),
  ])
  const nameOf = (id: string) => names.get(id) ?? LOADING
  const knownName = (id: string) => {
    const name = names.get(id)
    return name === NO_ACCESS_NAME || name === NAME_NOT_LOADED ? undefined : name
  }

  function changeOpen(next: boolean): void {
    setOpen(next)
    if (next) return
    setSearch('')
    props.onClose?.()
  }

  function pick(id: string, name = knownName(id)): void {
    const next = valueAfterPick(relation, picked, id)
    if (next !== undefined) onChange(next, multi || next === null ? undefined : name)
    if (multi) return
    changeOpen(false)
    setTimeout(() => onPicked?.())
  }

  const isFull = multi && picked.length >= max
  const noun = nounOf(target.table)
  function takeAdded(id: string, name: string): void {
    learn([[id, name]])
    list.readAgain()
    // Somebody may look for the next one already.
    setSearch((now) => (now.trim() === name ? '' : now))
    pick(id, name)
  }
  const adding = useNewRecord(client, target, takeAdded, list.readAgain)
  const mayAdd = allowCreate && !isFull

  const tableOf = ({ tableId }: (typeof candidates)[number]) =>
    tableIds.length > 1 ? target.nameOf(tableId) : undefined
  const details = tellApartDetails(
    candidates.flatMap((one) => {
      const name = names.get(one.id)
      return name === undefined ? [] : { id: one.id, name, document: { ...one.document, Table: tableOf(one) } }
    }),
  )
  const detailOf = (one: (typeof candidates)[number]) => details.get(one.id) ?? tableOf(one)
  const items = filterCandidates(candidates, search, (one) => [nameOf(one.id), detailOf(one)]).map((one): PickItem => {
    const [name, detail] = [nameOf(one.id), detailOf(one)]
    return {
      id: one.id,
      label: name,
      detail,
      title: detail ? `${name} — ${detail}` : name,
      picked: picked.includes(one.id),
      attrs: { 'data-relation-candidate': one.id },
    }
  })

  const chips = (removable: boolean) =>
    picked.map((id) => ({
      id,
      label: nameOf(id),
      onRemove: removable
        ? () => {
            const rest = picked.filter((one) => one !== id)
            onChange(multi && rest.length > 0 ? rest : null)
          }
        : undefined,
    }))
  const shownChips = (removable: boolean) =>
    chips(removable).map(({ id, label: title, onRemove }) => <AddressChip key={id} title={title} onRemove={onRemove} />)
  const frame = cn('flex min-w-0 flex-wrap items-center gap-1', props.className)
  if (props.disabled) return <div className={frame}>{shownChips(false)}</div>

  const readRefusal = (error: RecordsError | undefined) =>
    error && <RefusalLine error={error} onRetry={list.readAgain} className="px-3 py-2" />
  const typed = search.trim()
  const foot = !mayAdd ? undefined : target.error ? (
    <RefusalLine error={target.error} onRetry={target.readAgain} />
  ) : adding.isNaming ? (
    <NameNewRecord noun={noun} busy={adding.isCreating} onCreate={adding.create} />
  ) : target.table ? undefined : (
    <Note>Reading that table…</Note>
  )
  const picker = (
    <PickOrAdd
      triggerId={props.id}
      triggerLabel={`Pick for ${label}`}
      triggerText={picked.length > 0 ? 'Change' : (props.emptyTriggerText ?? 'Pick')}
      open={open}
      onOpenChange={changeOpen}
      search={search}
      onSearch={setSearch}
      items={items}
      onPick={pick}
      multi={multi}
      chips={chips(true)}
      anchored={autoOpen}
      onEscape={autoOpen ? props.onCancel : undefined}
      notice={
        <>
          {readRefusal(list.listError)}
          {readRefusal(list.searchError)}
          {!list.candidates && !list.listError && <Note>Reading…</Note>}
          {list.viewGone && <Note data-relation-view-gone="">Its view is gone, so every record is offered.</Note>}
          {isFull && (
            <Note>
              {label} can point at {max} at most. Remove one to add another.
            </Note>
          )}
        </>
      }
      empty={list.candidates && <Note>{list.isSearching ? 'Reading…' : 'Nothing in that table matches.'}</Note>}
      add={
        mayAdd && target.table
          ? {
              label: typed ? `Create ${inQuotes(typed)}` : `New ${noun}`,
              // The store may still know a record of that name.
              disabled: adding.isCreating || list.isSearching,
              onAdd: () => (typed ? void adding.create(typed) : adding.setNaming(true)),
            }
          : undefined
      }
      foot={foot}
      footNote={
        adding.problem && (
          <RefusalNotice
            error={adding.problem}
            onKeepEditing={adding.forgetProblem}
            onDiscard={() => {
              adding.forgetProblem()
              setSearch('')
            }}
          />
        )
      }
    >
      <div className={frame}>{shownChips(false)}</div>
    </PickOrAdd>
  )
  return autoOpen ? (
    picker
  ) : (
    <div className={frame}>
      {shownChips(true)}
      {picker}
    </div>
  )
}
