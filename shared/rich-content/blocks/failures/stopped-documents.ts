import { pageStorage } from '@quendal/kit/page-storage'
import { useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { irFingerprint } from '../../kinds/content-ir/fingerprint'

// The engine runs framed pages, and draws pictures, on the thread of the page around them, so an endless loop in one of them
// stops the whole window, each time that it is shown. So each is noted until the page has answered for some seconds: a note
// that is there when a page starts, and that no other window answers for, is that of a document which has stopped its window.

const PREFIX = 'orvek.frame-starting.'
/** What stops a page does so soon. Notes that stood for longer would accuse whatever was open at a power cut. */
const ANSWERING_MS = 5000
/** A window that still answers does so within this time. */
const ANSWERED_MS = 500
const FORGOTTEN_MS = 30 * 24 * 60 * 60 * 1000

/** The notes that were there when this page started. */
let left: Set<string> | undefined
/** How many frames of this page show each document. */
const shown = new Map<string, number>()

function readNotes(): Set<string> {
  const storage = pageStorage('localStorage') ?? {}
  const notes = Object.entries(storage).filter(([key]) => key.startsWith(PREFIX))
  const [old, recent] = [notes.filter(isOld), notes.filter((note) => !isOld(note))]
  for (const [key] of old) removeNote(key)
  return new Set(recent.map(([key]) => key))
}

const isOld = ([, notedAt]: [string, unknown]) => !(Date.now() - Math.abs(Number(notedAt)) < FORGOTTEN_MS)
const removeNote = (key: string) => pageStorage('localStorage')?.removeItem(key)

function write(key: string, value: number): void {
  try {
    pageStorage('localStorage')?.setItem(key, String(value))
  } catch {
    // A full storage keeps no notes. The document is shown all the same.
  }
}
/** A time below zero is a question: whoever shows the document and still answers takes the note away. */
const askFor = (key: string) => write(key, -Date.now())
const isQuestion = (value: string | null) => Number(value) < 0

function hearQuestion({ key, newValue }: StorageEvent): void {
  if (key !== null && shown.has(key) && isQuestion(newValue)) removeNote(key)
}

function removeNotes(): void {
  for (const key of shown.keys()) removeNote(key)
}

let stopListening: (() => void) | undefined

/** Once for all frames of the page. */
function listen(): () => void {
  // A window that is closed asks its page first, and then ends it without another word.
  const ends = ['beforeunload', 'pagehide']
  for (const event of ends) window.addEventListener(event, removeNotes)
  window.addEventListener('storage', hearQuestion)
  return () => {
    for (const event of ends) window.removeEventListener(event, removeNotes)
    window.removeEventListener('storage', hearQuestion)
  }
}

/** Notes that a frame begins to show the document. The returned function is for its end. */
function noteStart(key: string): () => void {
  shown.set(key, (shown.get(key) ?? 0) + 1)
  write(key, Date.now())
  stopListening ??= listen()
  const timer = setTimeout(removeNote, ANSWERING_MS, key)
  return () => {
    clearTimeout(timer)
    const others = (shown.get(key) ?? 1) - 1
    if (others > 0) {
      shown.set(key, others)
      return
    }
    shown.delete(key)
    removeNote(key)
    if (shown.size > 0) return
    stopListening?.()
    stopListening = undefined
  }
}

interface StartWatch {
  /** The document stopped its window the last time, and isn't shown. */
  readonly isStopped: boolean
  /** Another window may still answer for the document. */
  readonly isAsking: boolean
  /** Shows it all the same. */
  release(): void
}

/** Keeps a document from stopping the page each time it is shown. */
export function useStartWatch(html: string, frameKey: number): StartWatch {
  const key = useMemo(() => PREFIX + irFingerprint(html), [html])
  left ??= readNotes()
  const [released, setReleased] = useState<string>()
  const [unanswered, setUnanswered] = useState<string>()
  const isStopped = released !== key && left.has(key)

  const release = useCallback(() => {
    left?.delete(key)
    setReleased(key)
  }, [key])

  useEffect(() => {
    if (!isStopped) return
    // Another window shows it and answers, or has just taken its note away.
    const hear = (event: StorageEvent) => {
      if (event.key === key && !isQuestion(event.newValue)) release()
    }
    window.addEventListener('storage', hear)
    askFor(key)
    const timer = setTimeout(() => setUnanswered(key), ANSWERED_MS)
    return () => {
      window.removeEventListener('storage', hear)
      clearTimeout(timer)
    }
  }, [key, isStopped, release])

  // In the same task as the frame's element is made, before anything in it can run.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each frame starts its document anew.
  useLayoutEffect(() => (isStopped ? undefined : noteStart(key)), [key, frameKey, isStopped])

  return { isStopped, isAsking: isStopped && unanswered !== key, release }
}
