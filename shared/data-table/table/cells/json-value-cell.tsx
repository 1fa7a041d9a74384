/*
 * Shows an object or array as a short button, and loads the window with the whole value only once
 * it is pressed.
 */
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { type MouseEvent, Suspense, useState } from 'react'

const JsonValueWindow = lazyWithRecovery(async () => ({
  default: (await import('./json-value-window')).JsonValueWindow,
}))

const MOST_KEYS = 3

/**
 * An object with the keys a, b, c and d gives "a, b, c", one without keys "Empty object", and an
 * empty array "0 items".
 */
function summaryOf(value: object): string {
  if (Array.isArray(value)) return `${value.length} items`
  return Object.keys(value).slice(0, MOST_KEYS).join(', ') || 'Empty object'
}

/** A value that holds others, in short. A press shows it whole. */
export function JsonValueCell({ value }: { value: object }) {
  const [request, setRequest] = useState(0)
  const [isOpen, setOpen] = useState(false)
  const open = (event: MouseEvent) => {
    // Otherwise the press would also reach handlers further up, such as one that opens the row.
    event.stopPropagation()
    // The number goes up even when the window is already open, where setOpen(true) changes
    // nothing, so the window can tell a further press by it.
    setRequest(request + 1)
    setOpen(true)
  }
  return (
    <>
      <button
        type="button"
        aria-label="Open JSON value"
        title="Open JSON value"
        className="focus-ring wrap-anywhere line-clamp-2 rounded-xs text-start font-mono text-footnote hover:underline"
        onClick={open}
      >
        {Array.isArray(value) ? '[ ]' : '{ }'} {summaryOf(value)}
      </button>
      {isOpen && (
        <Suspense fallback={null}>
          <JsonValueWindow value={value} openRequest={request} onClose={() => setOpen(false)} />
        </Suspense>
      )}
    </>
  )
}
