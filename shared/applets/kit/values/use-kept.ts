import { useQuery } from '@tanstack/react-query'
import { useCallback, useEffect, useMemo, useState } from 'react'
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

/** A value that the applet remembers for this person, also after the page is closed. */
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

  const set = useCallback(
    async (value: Value): Promise<void> => {
      setState({ place, value, status: 'ready', error: null })
      if (!appletId || !kept) return
      try {
        await kept.write(appletId, name, value)
      } catch (thrown) {
        const error = fail(thrown, 'write')
        setState((now) => (now?.place === place ? { ...now, error } : now))
      }
    },
    [appletId, name, kept, place, fail],
  )

  function told(): { readonly status: Status; readonly error: string | null } {
    if (state) return { status: state.status, error: state.error }
    if (record && !appletId) return { status: 'ready', error: UNSAVED }
    return kept ? { status: 'loading', error: null } : { status: 'error', error: NO_KEEPER }
  }
  return [state?.value as Value | undefined, set, told()] as const
}
