// What the store lacks for some values: choices, and records of other tables.
import { Button } from '@quendal/design-system/control-button'
import { formatCount } from '@quendal/kit/format'
import { inOwnDirection, inQuotes } from '@quendal/kit/text-direction'
import { type ReactNode, useMemo } from 'react'
import { fieldLabel } from '../typed-values'
import type { LinkColumn } from './import-job'
import type { ColumnVerdict } from './judge-column'
import { DEFAULT_LINK_CHOICES, type LinkChoices, linkSummary } from './linked-names'
import { PickOne } from './pick-one'
import type { ImportPanelState } from './use-import-panel'
import { linesText, newChoicesText } from './words'

/**
 * Shows nothing when the verdict holds no new choices. Otherwise newChoicesText says what becomes
 * of them, and the button hands the same list to panel.addNewChoices. The button is busy only
 * while `adding` holds this field's id, but disabled whenever the panel is busy.
 */
export function NewChoices({ panel, verdict }: { panel: ImportPanelState; verdict: ColumnVerdict }) {
  const { field, newChoices } = verdict
  if (newChoices.length === 0) return null
  const { choicePolicy: policy, rights, adding } = panel
  const isAdmin = rights.admin
  // True in just the case where newChoicesText tells the reader to add the choices, an unset
  // policy included. Change both together, or the sentence asks for a button that isn't there.
  const canAdd = isAdmin && policy !== 'never_add' && policy !== 'always_add'
  const label = fieldLabel(field)
  return (
    <div data-import-new-choices={field.key} className="flex flex-wrap items-center gap-2 text-callout">
      <p className="wrap-anywhere min-w-0">{newChoicesText(label, newChoices, { isAdmin, policy })}</p>
      {canAdd && (
        <Button
          variant="outline"
          size="sm"
          busy={adding === field.id}
          disabled={panel.isBusy}
          onClick={() => panel.addNewChoices(field, newChoices)}
        >
          {adding === field.id ? 'Adding…' : `Add to ${label}`}
        </Button>
      )}
    </div>
  )
}

/**
 * How many names each list spells out before the rest become a number. With 8 unmatched names, six
 * are written and `more` is 2, shown as " +2".
 */
const MOST_NAMES = 6

interface OpenNamesProps {
  begin: string
  /**
   * Already cut to MOST_NAMES by the caller; all that arrive here are written.
   */
  names: readonly string[]
  /** How many more there are. */
  more: number
  /**
   * The control that finishes the sentence "Those rows …", which is why the option labels below
   * read as its ending, such as "are skipped".
   */
  children: ReactNode
}

/**
 * `more` is a plain subtraction in the caller and goes below zero for short lists: 4 names give
 * -2. The check for more than zero keeps that off the screen.
 */
const OpenNames = ({ begin, names, more, children }: OpenNamesProps) => (
  <>
    <p className="wrap-anywhere">
      {begin}
      {names.join(', ')}
      {more > 0 && ` +${more}`}
    </p>
    <div className="flex flex-wrap items-center gap-2">
      <span>Those rows</span>
      {children}
    </div>
  </>
)

/**
 * Tells how many rows of one link column found their record by name, and lets the person decide
 * about the names that found none or several. Each of the two lists appears only when it has names
 * in it.
 */
export function LinkedNames({ panel, link }: { panel: ImportPanelState; link: LinkColumn }) {
  const { header, field } = link
  const { rows } = panel
  // Name indexes are kept by header, while the choices further down are kept by field key. Without
  // an index for this header, nothing is shown.
  const index = panel.names.get(header)
  // Runs before the early return below, because React needs the same hooks in the same order on
  // each render. The summary is worked out again only when the column, the rows or the index
  // change.
  const summary = useMemo(() => index && linkSummary(header, field, rows, index), [header, field, rows, index])
  if (!index || !summary) return null
  const { named, linked, unmatched, ambiguous } = summary
  // Without a titleField the option to add the missing names is not offered, which leaves
  // importing with no link or skipping the rows.
  const { tableName, titleField } = index
  const chosen = panel.choices.links.get(field.key) ?? DEFAULT_LINK_CHOICES
  // Copies the map instead of changing the one held in the choices, so other fields keep their
  // entries. The patch is laid over `chosen`, so a pick for unmatched names leaves the pick for
  // ambiguous ones as it was, and a first pick stores the other default along with it.
  const choose = (more: Partial<LinkChoices>) =>
    panel.choose({ links: new Map(panel.choices.links).set(field.key, { ...chosen, ...more }) })
  // Lines pass through panel.lineOf before linesText shortens them. `map` also hands over the
  // index, so a second parameter added to lineOf would receive that.
  const rowsOf = (lines: readonly number[]) => linesText(lines.map(panel.lineOf))
  return (
    <div data-import-relation={field.key} className="flex flex-col gap-1.5 rounded-lg border p-3 text-callout">
      <p data-import-relation-linked="" className="wrap-anywhere">
        {inOwnDirection(fieldLabel(field))}: {formatCount(linked)} of {formatCount(named)} rows link to {tableName} by
        name
      </p>
      {unmatched.length > 0 && (
        <div data-import-relation-unmatched="" className="flex flex-col gap-1">
          <OpenNames
            begin={`Not in ${tableName}: `}
            names={unmatched.slice(0, MOST_NAMES).map(({ name, lines }) => `${inQuotes(name)} (${rowsOf(lines)})`)}
            more={unmatched.length - MOST_NAMES}
          >
            <PickOne
              value={chosen.unmatched}
              onChange={(value) => choose({ unmatched: value as LinkChoices['unmatched'] })}
              label={`Missing ${tableName} records`}
              disabled={panel.isBusy}
              options={[
                ...(titleField ? [{ value: 'create', label: `add the names to ${tableName}` }] : []),
                { value: 'empty', label: 'import with no link' },
                { value: 'skip', label: 'are skipped' },
              ]}
            />
          </OpenNames>
        </div>
      )}
      {ambiguous.length > 0 && (
        <div data-import-relation-ambiguous="" className="flex flex-col gap-1">
          <OpenNames
            begin={`More than one record in ${tableName}: `}
            names={ambiguous
              .slice(0, MOST_NAMES)
              .map(({ name, lines, count }) => `${inQuotes(name)} ×${count} (${rowsOf(lines)})`)}
            more={ambiguous.length - MOST_NAMES}
          >
            <PickOne
              value={chosen.ambiguous}
              onChange={(value) => choose({ ambiguous: value as LinkChoices['ambiguous'] })}
              label={`Ambiguous ${tableName} records`}
              disabled={panel.isBusy}
              options={[
                { value: 'merge', label: `combine the duplicates in ${tableName}` },
                { value: 'empty', label: 'import with no link' },
                { value: 'skip', label: 'are skipped' },
              ]}
            />
          </OpenNames>
        </div>
      )}
    </div>
  )
}
