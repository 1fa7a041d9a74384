import { useLatestRef } from '@quendal/design-system/layers'
import { toast } from '@quendal/kit/notify'
import { inQuotes } from '@quendal/kit/text-direction'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useRef, useState } from 'react'

type Create = (name: string) => Promise<string | null | undefined> | string | null | undefined

interface CreationEnds {
  /** Chooses the new option. */
  select(value: string): void
  close(): void
}

/** The creation of an option. It may end when its picker was closed, or even opened again, meanwhile. */
export function useCreation(noun: string, create: Create | undefined, ends: CreationEnds) {
  const [isRunning, setRunning] = useState(false)
  const [error, setError] = useState<string>()
  const [asksForName, setAsksForName] = useState(false)
  const latest = useLatestRef(ends)
  const opening = useRef(0)

  async function start(name: string): Promise<void> {
    if (isRunning || !create) return
    const startedIn = opening.current
    const isStillOpen = () => opening.current === startedIn
    setRunning(true)
    setError(undefined)
    try {
      const value = await create(name)
      if (value) latest.current.select(value)
      if (isStillOpen()) latest.current.close()
    } catch (failure) {
      const message = String(fieldOf(failure, 'message') || `Could not add the ${noun}.`)
      if (isStillOpen()) setError(message)
      else toast.error(`Could not add ${inQuotes(name)}`, { description: message })
    } finally {
      setRunning(false)
    }
  }

  return {
    isRunning,
    error,
    asksForName,
    start,
    askForName: () => setAsksForName(true),
    /** The person typed on. */
    hearQuery(query: string): void {
      setError(undefined)
      if (query.trim()) setAsksForName(false)
    },
    /** The picker closes. */
    leave(): void {
      opening.current += 1
      setError(undefined)
      setAsksForName(false)
    },
  }
}

export type Creation = ReturnType<typeof useCreation>
