import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useQuery } from '@tanstack/react-query'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { toAppletError } from '../../contract'
import { useFrame } from '../frame/context'
import { recordQuery } from '../frame/queries'

type Status = 'loading' | 'ready' | 'error'

interface Kept {
  /** The place that it is kept in. */
  readonly place: object
  readonly value: unknown
  readonly status: Status
  readonly error: string | null
}

const UNSAVED = 'Save this Applet first: an unsaved one keeps nothing.'
const NO_KEEPER = 'This page keeps nothing for this Applet.'

/** Makes the new value of what is kept now, which another window may have changed. */
type Change<Value> = (kept: Value | undefined) => Value

/**
 * A value that the applet remembers for this person, also after the page is closed. Where it grows piece by piece, as a
 * list does, give the setter a function: else the last of two windows would undo what the other has added.
 */
export function useKept<Value = unknown>(name: string) {
  const { channel, queryClient, kept } = useFrame()
  const { data: record } = useQuery(recordQuery(channel), queryClient)
  const appletId = record?.id
  // biome-ignore lint/correctness/useExhaustiveDependencies: another applet, name or keeper is another place.
  const place = useMemo(() => ({}), [appletId, name, kept])
  const [last, setState] = useState<Kept>()
  const state = last?.place === place ? last : undefined

  const fail = useCallback(
    (thrown: unknown, step: 'read' | 'write') => {
      const what = step === 'read' ? 'could not be read' : 'was not kept'
      console.error(`[applets] the kept value "${name}" ${what}`, thrown)
      const error = toAppletError(thrown)
      channel.reportError({ ...error, where: `useKept(${name}).${step}` })
      return error.message
    },
    [channel, name],
  )

  useEffect(() => {
    if (!appletId || !kept) return
    // A value that was set while this was being read is newer, and stays.
    const settle = (read: Omit<Kept, 'place'>) =>
      setState((now) => (now?.place === place && now.status === 'ready' ? now : { place, ...read }))
    kept.read(appletId, name).then(
      (value) => settle({ value, status: 'ready', error: null }),
      (thrown) => settle({ value: undefined, status: 'error', error: fail(thrown, 'read') }),
    )
  }, [appletId, name, kept, place, fail])

  const tellNotKept = useCallback(
    (thrown: unknown) => {
      const error = fail(thrown, 'write')
      setState((now) => (now?.place === place ? { ...now, error } : now))
    },
    [place, fail],
  )
  const write = useCallback(
    async (value: Value): Promise<void> => {
      setState({ place, value, status: 'ready', error: null })
      if (appletId) await kept?.write(appletId, name, value).catch(tellNotKept)
    },
    [appletId, name, kept, place, tellNotKept],
  )

  const shown = useLatestRef(state?.value)
  /** Changes build on each other, also those of one turn. */
  const lastChange = useRef<Promise<void>>(Promise.resolve())
  const set = useCallback(
    (next: Value | Change<Value>): Promise<void> => {
      if (typeof next !== 'function') return write(next)
      const change = async () => {
        const now = appletId && kept ? await kept.read(appletId, name) : shown.current
        await write((next as Change<Value>)(now as Value | undefined))
      }
      lastChange.current = lastChange.current.then(change).catch(tellNotKept)
      return lastChange.current
    },
    [appletId, name, kept, shown, write, tellNotKept],
  )

  function told(): { readonly status: Status; readonly error: string | null } {
    if (state) return { status: state.status, error: state.error }
    if (record && !appletId) return { status: 'ready', error: UNSAVED }
    return kept ? { status: 'loading', error: null } : { status: 'error', error: NO_KEEPER }
  }
  return [state?.value as Value | undefined, set, told()] as const
}
