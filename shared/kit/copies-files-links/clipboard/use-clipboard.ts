/*
 * Gives a component copy and paste functions together with the state to show their outcome. Each
 * copy first gets a failure or nothing from a write function and hands it to `settle`, which sets
 * the state, notifies and may offer the text by hand. Both pastes run inside `paste`, which turns
 * a thrown error into state and an empty answer. The functions are made once and reach the current
 * options through a ref.
 */
import { useRef, useState } from 'react'
import { capitalize } from '../../texts/capitalize'
import { asError } from './as-error'
import { type ImageSource, writeImageToClipboard } from './image'
import { type ManualCopyWords, openManualCopyFallback } from './manual-fallback'
import { type CopyNotify, writeTextToClipboard } from './text'

type CopyKind = 'text' | 'image' | 'link'

interface ClipboardOptions extends ManualCopyWords {
  readonly notify?: CopyNotify
}

/** Nothing here throws: a copy answers whether it reached the clipboard, a paste what it found. */
export interface Clipboard {
  copyText(text: string, successMessage?: string, failureMessage?: string): Promise<boolean>
  copyImage(image: ImageSource, successMessage?: string, failureMessage?: string): Promise<boolean>
  /** `pathOnly` leaves out the address's query and fragment. */
  copyLink(address: string, pathOnly?: boolean, successMessage?: string, failureMessage?: string): Promise<boolean>
  /**
   * An empty string stands both for an empty text and for a failed read; `error` tells the
   * failure.
   */
  pasteText(): Promise<string>
  pasteImage(): Promise<File | undefined>
  /**
   * Stays at the last kind that succeeded when a later copy fails.
   */
  readonly lastCopied: CopyKind | undefined
  /** Why the last copy or paste failed; nothing when it didn't. */
  readonly error: Error | undefined
}

/**
 * The outcome of one copy, as `settle` takes it. A missing `failure` means success.
 */
interface Copy {
  readonly kind: CopyKind
  readonly failure: Error | undefined
  /** What can be copied by hand instead. */
  readonly byHand?: string
  readonly successMessage: string | undefined
  readonly failureMessage: string | undefined
}

/** The clipboard for a component that shows the last outcome. */
export function useClipboard(options: ClipboardOptions = {}): Clipboard {
  const [lastCopied, setLastCopied] = useState<CopyKind>()
  const [error, setError] = useState<Error>()
  // The functions below outlive the render that made them. Through this ref they call the `notify`
  // of the latest render, even for a copy that began before it.
  const latest = useRef(options)
  latest.current = options

  // The state initialiser keeps one set of functions, so their identity is stable across renders
  // and they can stand in dependency lists.
  const [operations] = useState(() => {
    async function settle({ kind, failure, byHand, successMessage, failureMessage }: Copy): Promise<boolean> {
      if (!failure) {
        setLastCopied(kind)
        setError(undefined)
        // Unlike in copyTextToClipboard, a success is told even without a message, in words made
        // from the kind.
        latest.current.notify?.(successMessage ?? `${capitalize(kind)} copied to clipboard!`, 'success')
        return true
      }
      const words = `Failed to copy ${kind}`
      console.error(words, failure)
      setError(failure)
      // With true for `needsHost`, a page without a host gets the notice. So does a copy with
      // nothing to offer by hand, such as a picture or an empty text.
      if (!byHand || !(await openManualCopyFallback(byHand, latest.current, true))) {
        latest.current.notify?.(failureMessage ?? words, 'error')
      }
      return false
    }

    // `nothing` is what the caller gets when `read` throws: an empty string for text, undefined
    // for a picture.
    async function paste<Pasted>(kind: CopyKind, nothing: Pasted, read: () => Promise<Pasted>): Promise<Pasted> {
      try {
        return await read()
      } catch (thrown) {
        console.error(`Failed to paste ${kind}: `, thrown)
        setError(asError(thrown, `Failed to paste ${kind}`))
        return nothing
      }
    }

    return {
      async copyText(text, successMessage, failureMessage) {
        const failure = await writeTextToClipboard(text)
        return settle({ kind: 'text', failure, byHand: text, successMessage, failureMessage })
      },
      async copyImage(image, successMessage, failureMessage) {
        const failure = await writeImageToClipboard(image)
        return settle({ kind: 'image', failure, successMessage, failureMessage })
      },
      async copyLink(address, pathOnly = false, successMessage, failureMessage) {
        const words = { successMessage, failureMessage }
        const link = pathOnly ? withoutQuery(address) : address
        if (link === undefined) {
          // Without `byHand` no dialog opens, since there is no link to show in it.
          return settle({ kind: 'link', failure: new Error('Failed to copy link'), ...words })
        }
        return settle({ kind: 'link', failure: await writeTextToClipboard(link), byHand: link, ...words })
      },
      pasteText: () =>
        paste('text', '', async () => {
          // Where the browser has no clipboard object this throws, and `paste` reports it.
          const text = await navigator.clipboard.readText()
          setError(undefined)
          return text
        }),
      pasteImage: () => paste('image', undefined, readImage),
    } satisfies Omit<Clipboard, 'lastCopied' | 'error'>
  })

  return { ...operations, lastCopied, error }
}

function withoutQuery(address: string): string | undefined {
  // `URL.parse` answers null for what it can't read, relative addresses included. Such an address
  // can be copied whole, but not with `pathOnly`.
  const url = URL.parse(address)
  if (!url) return undefined
  // Only the web has origins; that of a mail address reads "null".
  return url.origin === 'null' ? url.href.split(/[?#]/, 1)[0] : url.origin + url.pathname
}

async function readImage(): Promise<File | undefined> {
  // A browser without `read` yields no entries, so the answer is undefined and not an error.
  for (const entry of (await navigator.clipboard?.read?.()) ?? []) {
    // The first image type of the first entry that has one wins. The file name is fixed, so `type`
    // is what tells the format.
    const type = entry.types.find((offered) => offered.startsWith('image/'))
    if (type) return new File([await entry.getType(type)], 'pasted-image.png', { type })
  }
  return undefined
}
