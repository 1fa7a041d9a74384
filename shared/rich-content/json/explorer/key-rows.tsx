/*
 * Offers the keys of one JSON value for choosing, either in a drop-down list or as a row of
 * buttons. Both take the same props, so a caller can swap one for the other, and both get their
 * keys from keysOf, which puts "All" first. Labels are cut for show, while the options and
 * onChoose keep the full key. The key also stands in data-json-key, from which keyAround tells
 * which key an event landed on.
 */
import { Select } from '@quendal/design-system/control-select'
import { foldAccents } from '@quendal/kit/fold-accents'
import { formatCount } from '@quendal/kit/format'
import { useMemo, useState } from 'react'
import { cutText } from '../panes/cut-text'
import { SubbarButton } from '../viewer/bars'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { keyChipLabel } from './key-labels'
import { keysOf } from './paths'

const HIDDEN_TITLE = 'This path is hidden'

/** More at a time would keep a page waiting; the others are found by typing, or come when they are asked for. */
const KEYS_AT_A_TIME = 200

interface KeyRowProps {
  /** The value whose keys the row offers. */
  value: unknown
  chosen: string
  /** The field by which a list's items are told apart. */
  labelKey: string | undefined
  isHidden(key: string): boolean
  onChoose(key: string): void
}

export function KeySelect({ value, chosen, labelKey, isHidden, onChoose }: KeyRowProps) {
  const keys = useMemo(() => keysOf(value), [value])
  const [query, setQuery] = useState('')
  const labelOf = (key: string) => cutText(keyChipLabel(key, value, labelKey))
  const isLong = keys.length > KEYS_AT_A_TIME
  // Matches the raw key as well as its uncut label, so that "Item 7" finds an entry shown under
  // another label, and so do words that the cut label leaves out. Query and words both go through
  // foldAccents to be comparable. Up to 200 keys, or a blank query, nothing is filtered here.
  const found = useMemo(() => {
    const sought = foldAccents(query.trim())
    if (!isLong || !sought) return keys
    return keys.filter((key) =>
      [key, keyChipLabel(key, value, labelKey)].some((words) => foldAccents(words).includes(sought)),
    )
  }, [keys, isLong, query, value, labelKey])
  const shown = found.slice(0, KEYS_AT_A_TIME)
  return (
    <span
      data-json-key={chosen}
      title={isHidden(chosen) ? HIDDEN_TITLE : undefined}
      className={labelKey === undefined ? 'min-w-0 max-w-full' : 'min-w-0 max-w-80'}
    >
      <Select
        aria-label="Key"
        value={chosen}
        triggerLabel={labelOf(chosen)}
        options={shown.map((key) => ({ value: key, label: labelOf(key), meta: isHidden(key) ? 'hidden' : undefined }))}
        onValueChange={onChoose}
        serverSearch={
          isLong
            ? {
                onQueryChange: setQuery,
                note:
                  shown.length < found.length
                    ? `${formatCount(shown.length)} of ${formatCount(found.length)}. Type to find the others.`
                    : null,
              }
            : undefined
        }
      />
    </span>
  )
}

export function KeyChips({ value, chosen, labelKey, isHidden, onChoose }: KeyRowProps) {
  const keys = useMemo(() => keysOf(value), [value])
  const [most, setMost] = useState(KEYS_AT_A_TIME)
  // For 450 keys this is 250, then 50 after one press and -150 after the next, which takes the
  // button away.
  const left = keys.length - most
  return (
    <div className={`flex flex-wrap gap-0.5 ${JSON_MONO_CLASS}`}>
      {keys.slice(0, most).map((key) => (
        <SubbarButton
          key={key}
          data-json-key={key}
          active={key === chosen}
          title={isHidden(key) ? HIDDEN_TITLE : undefined}
          className={isHidden(key) ? 'text-warning-ink' : key === chosen ? 'text-primary-ink' : undefined}
          onClick={() => onChoose(key)}
        >
          {cutText(keyChipLabel(key, value, labelKey))}
        </SubbarButton>
      ))}
      {left > 0 && (
        <SubbarButton onClick={() => setMost(most + KEYS_AT_A_TIME)}>
          {`Show more (${formatCount(left)} left)`}
        </SubbarButton>
      )}
    </div>
  )
}
