import { PickOne } from '../import-panel'
import type { TableCandidate } from '../table-candidates'
import type { RowsToSave } from './use-rows-to-save'

const titleOf = ({ name, said }: TableCandidate) => (name ? `${name} — ${said}` : said)

/** Which of a block's tables and lists is saved, and how a list becomes columns. */
export function RowsChoice({ rows, disabled }: { rows: RowsToSave; disabled: boolean }) {
  const { candidates, candidate, index, split } = rows
  return (
    <>
      {candidates.length > 1 ? (
        <PickOne
          plain
          label="Which of these to save"
          value={String(index)}
          options={candidates.map((one, place) => ({ value: String(place), label: titleOf(one) }))}
          disabled={disabled}
          onChange={(picked) => rows.choose(Number(picked))}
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
          disabled={disabled}
          onChange={(picked) => rows.splitAt(picked === 'one' ? '' : picked)}
        />
      )}
    </>
  )
}
