import { Button } from '@quendal/design-system/control-button'
import { RadioList } from '@quendal/design-system/radio-group'
import { Table, TableBody, TableCell, TableHead, TableHeader, TableRow } from '@quendal/design-system/table'
import { formatCount } from '@quendal/kit/format'
import type { SaveSource } from '@quendal/rich-content/blocks/table-hooks'
import { useEffect, useMemo, useRef, useState } from 'react'
import {
  AnswerRegion,
  ImportNotKept,
  ImportOutcomes,
  type ImportSource,
  PickOne,
  RowsSent,
  refusedRowsText,
  StopButton,
} from '../import-panel'
import { RefusalNotice } from '../notices'
import { useOrganizationTables } from '../reads'
import { candidatesFromSource, type TableCandidate } from '../table-candidates'
import { AddToTableWay } from './add-to-table'
import { type ColumnSetup, columnSetups, type SavedRows, withoutRepeatedHeaders } from './column-setup'
import { NewTableWay } from './new-table'
import { SilentService } from './silent-service'
import { useMaking } from './use-making'

export interface SaveToTableProps {
  source: SaveSource
  /** Which of the source's stretches is chosen first. */
  shapeIndex?: number
  onOpenTable?(tableId: string): unknown
  onSaved?(tableId: string, how: 'new' | 'existing'): void
  onClose?(): void
  /** Make the new table without waiting for the button. */
  makeAtOnce?: boolean
  /** How the organization takes new choices: `always_add`, `never_add`, or any other word for asking. */
  choicePolicy?: string
  className?: string
}

const NOTHING =
  'Nothing here reads as rows — a table, a list, lines of “Name: value”, CSV or pasted spreadsheet cells can be saved as a table.'

const PREVIEWED = 8

function Preview({ saved, columns }: { saved: SavedRows; columns: readonly ColumnSetup[] }) {
  const kept = columns.filter(({ use }) => use)
  const more = saved.rows.length - PREVIEWED
  return (
    <div data-save-to-table-preview="" className="flex min-w-0 flex-col gap-1">
      <Table size="sm" text="small" wrapperClassName="rounded-lg border">
        <TableHeader>
          <TableRow>
            {kept.map(({ header, label }) => (
              <TableHead key={header}>{label || header}</TableHead>
            ))}
          </TableRow>
        </TableHeader>
        <TableBody>
          {saved.rows.slice(0, PREVIEWED).map((row, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows have no other name, and never change their places.
            <TableRow key={index}>
              {kept.map(({ header }) => (
                <TableCell key={header} className="wrap-anywhere min-w-24 max-w-60">
                  <span dir="auto" className="line-clamp-2">
                    {row[header]}
                  </span>
                </TableCell>
              ))}
            </TableRow>
          ))}
        </TableBody>
      </Table>
      {more > 0 && <p className="text-footnote text-muted-foreground">and {formatCount(more)} more</p>}
    </div>
  )
}

const titleOf = ({ name, said }: TableCandidate) => (name ? `${name} — ${said}` : said)

/** Saves the rows of a block as a new table, or into one that exists. */
export function SaveToTable(props: SaveToTableProps) {
  const { source, shapeIndex = 0, onOpenTable, onSaved, onClose, makeAtOnce = false, choicePolicy, className } = props
  const { content, value, grid, title } = source
  // A page may hand in a new object at every draw.
  const candidates = useMemo(
    () => candidatesFromSource({ content, value, grid, title } as SaveSource),
    [content, value, grid, title],
  )
  const [chosen, setChosen] = useState(shapeIndex)
  const [split, setSplit] = useState('')
  const [way, setWay] = useState('new')
  const [typedName, setTypedName] = useState<string>()
  const [description, setDescription] = useState('')
  const [edited, setEdited] = useState<readonly ColumnSetup[]>()
  const tables = useOrganizationTables()
  // The list may have been kept since an earlier dialog, which perhaps made a table.
  const isOldList = useRef(tables.data !== undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first list can be old.
  useEffect(() => {
    if (isOldList.current) tables.reload()
  }, [])
  const making = useMaking(onSaved)
  const [isImporting, setImporting] = useState(false)

  const index = Math.min(Math.max(0, Math.trunc(chosen) || 0), candidates.length - 1)
  const candidate = candidates[index]
  const saved: SavedRows | undefined = candidate?.splits.find(({ delimiter }) => delimiter === split) ?? candidate
  const fresh = useMemo(() => saved && withoutRepeatedHeaders(saved), [saved])
  const guessed = useMemo(() => (fresh ? columnSetups(fresh) : []), [fresh])
  const columns = edited ?? guessed
  const name = typedName ?? (candidate?.name || title?.trim() || 'Saved table')
  const sourceName = title?.trim() || candidate?.name || 'the rows above'
  const importSource = useMemo<ImportSource | undefined>(() => {
    if (!saved) return undefined
    const { headers, rows } = saved
    return { name: sourceName, parsed: { headers, rows }, text: JSON.stringify({ headers, rows }) }
  }, [saved, sourceName])

  async function make(): Promise<void> {
    if (!fresh || !importSource) return
    const { text } = importSource
    const table = { name, description, columns, saved: fresh, sourceName, text }
    await making.make(table)
    tables.reload()
  }

  const isMade = useRef(false)
  const isReady = makeAtOnce && candidate !== undefined && tables.data !== undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: the table is made once, whatever changes afterwards.
  useEffect(() => {
    if (!isReady || isMade.current) return
    isMade.current = true
    void make()
  }, [isReady])

  if (!candidate || !saved || !fresh || !importSource) {
    return (
      <div data-save-to-table="" className={className}>
        <p>{NOTHING}</p>
      </div>
    )
  }

  const { phase, made, error, notKept, isBusy } = making
  const isFixed = phase !== 'ready' || isImporting
  return (
    <div data-save-to-table="" className={`flex min-w-0 flex-col gap-4 ${className ?? ''}`}>
      {candidates.length > 1 ? (
        <PickOne
          plain
          label="Which of these to save"
          value={String(index)}
          options={candidates.map((one, place) => ({ value: String(place), label: titleOf(one) }))}
          disabled={isFixed}
          onChange={(picked) => {
            setChosen(Number(picked))
            setSplit('')
            setEdited(undefined)
            setTypedName(undefined)
          }}
        />
      ) : (
        <p data-save-to-table-said="" className="wrap-anywhere text-callout">
          {titleOf(candidate)}
        </p>
      )}
      {candidate.splits.length > 0 && (
        <PickOne
          plain
          label="How to read the list"
          value={split || 'one'}
          options={[
            { value: 'one', label: 'One column' },
            ...candidate.splits.map(({ delimiter, label }) => ({ value: delimiter, label })),
          ]}
          disabled={isFixed}
          onChange={(picked) => {
            setSplit(picked === 'one' ? '' : picked)
            setEdited(undefined)
          }}
        />
      )}
      <Preview saved={way === 'new' ? fresh : saved} columns={columns} />
      {made && (phase === 'done' || phase === 'writing') ? (
        <AnswerRegion data-save-to-table-done="" className="outline-none flex min-w-0 flex-col gap-3">
          {!isBusy && (
            <p role="status" className="wrap-anywhere">
              {made.sentence}
            </p>
          )}
          {error && <RefusalNotice error={error} />}
          {isBusy && <RowsSent sent={making.sent} total={made.rest?.rows.length ?? fresh.rows.length} isWriting />}
          {isBusy && !making.isSilent && (
            <div>
              <StopButton onStop={making.stop} />
            </div>
          )}
          <SilentService making={making} />
          <ImportOutcomes outcomes={making.outcomes} />
          {notKept && <ImportNotKept />}
          <div className="flex flex-wrap gap-2">
            {made.rest && (
              <Button
                wrap
                variant={made.refused ? 'outline' : 'primary'}
                busy={isBusy}
                disabled={isBusy}
                onClick={() => void making.goOn()}
              >
                {isBusy
                  ? 'Writing the rows…'
                  : made.isFull
                    ? 'Try again'
                    : made.isEmpty
                      ? 'Write the rows'
                      : made.refused
                        ? `Write ${refusedRowsText(made.refused)} again`
                        : 'Write the other rows'}
              </Button>
            )}
            {onOpenTable && (
              <Button
                variant={made.rest && !made.refused ? 'outline' : 'primary'}
                onClick={() => onOpenTable(made.tableId)}
              >
                Open the table
              </Button>
            )}
            {onClose && (
              <Button variant="outline" onClick={() => onClose()}>
                Done
              </Button>
            )}
          </div>
        </AnswerRegion>
      ) : (
        <>
          <RadioList
            aria-label="Where to save these rows"
            value={way}
            onChange={setWay}
            options={[
              { value: 'new', label: 'A new table', disabled: isFixed },
              { value: 'existing', label: 'Add to table', disabled: isFixed },
            ]}
          />
          {way === 'new' ? (
            <NewTableWay
              name={name}
              onName={setTypedName}
              description={description}
              onDescription={setDescription}
              columns={columns}
              onColumns={setEdited}
              saved={fresh}
              leftOut={fresh.leftOut.length}
              making={making}
              onMake={make}
            />
          ) : (
            <AddToTableWay
              tables={tables}
              source={importSource}
              rowsKey={`${index} ${split}`}
              choicePolicy={choicePolicy}
              onSaved={onSaved}
              onOpenTable={onOpenTable}
              onClose={onClose}
              isRunning={isImporting}
              onRunning={setImporting}
            />
          )}
        </>
      )}
    </div>
  )
}
