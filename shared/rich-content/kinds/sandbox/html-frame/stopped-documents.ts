import { pageStorage } from '@quendal/kit/page-storage'
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { irFingerprint } from '../../content-ir/fingerprint'

// The engine runs framed pages on the thread of the page around them, so an endless loop in one of them stops the whole
// window, and again whenever it is shown. Each document is therefore noted while it starts. A note that is still there
// when a page starts is that of a document which never came to its end.

const PREFIX = 'orvek.frame-starting.'
/** So long after its load a document may still run into its loop. */
const SETTLED_MS = 1000
const FORGOTTEN_MS = 30 * 24 * 60 * 60 * 1000

/** The notes that were there when this page started. */
let left: Set<string> | undefined
/** How often each document is starting in this page. */
const starting = new Map<string, number>()

function readNotes(): Set<string> {
  const storage = pageStorage('localStorage') ?? {}
  const notes = Object.entries(storage).filter(([key]) => key.startsWith(PREFIX))
  const [old, recent] = [notes.filter(isOld), notes.filter((note) => !isOld(note))]
  for (const [key] of old) removeNote(key)
  return new Set(recent.map(([key]) => key))
}

const isOld = ([, startedAt]: [string, unknown]) => !(Date.now() - Number(startedAt) < FORGOTTEN_MS)
const removeNote = (key: string) => pageStorage('localStorage')?.removeItem(key)

/** Notes that the document starts. The answered function takes the note away. */
function noteStart(key: string): () => void {
  starting.set(key, (starting.get(key) ?? 0) + 1)
  try {
    pageStorage('localStorage')?.setItem(key, String(Date.now()))
  } catch {
    // A full storage keeps no notes. The document is shown all the same.
  }
  let isOver = false
  return () => {
    if (isOver) return
    isOver = true
    const others = (starting.get(key) ?? 1) - 1
    if (others > 0) starting.set(key, others)
    else {
      starting.delete(key)
      removeNote(key)
    }
  }
}

export interface StartWatch {
  /** This document has stopped a page before, so it isn't loaded. */
  readonly isStopped: boolean
  /** Loads it all the same. */
  readonly release: () => void
  /** Its `load` has come. */
  readonly onLoad: () => void
}

/** Watches the start of the document in a frame with this key. */
export function useStartWatch(html: string, frameKey: unknown): StartWatch {
  const key = useMemo(() => PREFIX + irFingerprint(html), [html])
  left ??= readNotes()
  const [released, setReleased] = useState<string>()
  const isStopped = released !== key && left.has(key)
  const endNote = useRef<() => void>(undefined)

  const release = useCallback(() => {
    left?.delete(key)
    setReleased(key)
  }, [key])

  useEffect(() => {
    if (!isStopped) return
    // Another window was only loading it, and has taken its note away.
    const hear = (event: StorageEvent) => {
      if (event.key === key && event.newValue === null) release()
    }
    window.addEventListener('storage', hear)
    return () => window.removeEventListener('storage', hear)
  }, [key, isStopped, release])

  // In the same task as the frame's element is made, before anything in it can run.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each frame starts its document anew.
  useLayoutEffect(() => {
    if (isStopped) return
    const end = noteStart(key)
    endNote.current = end
    // A window that is closed asks its page first, and then ends it without another word.
    const ends = ['beforeunload', 'pagehide']
    for (const event of ends) window.addEventListener(event, end)
    return () => {
      for (const event of ends) window.removeEventListener(event, end)
      end()
    }
  }, [key, frameKey, isStopped])

  const onLoad = useCallback(() => void setTimeout(endNote.current ?? (() => {}), SETTLED_MS), [])
  return { isStopped, release, onLoad }
}
