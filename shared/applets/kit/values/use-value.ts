import { useQuery } from '@tanstack/react-query'
import { useCallback, useEffect } from 'react'
import { useFrame } from '../frame/context'
import { surfaceValueOf } from './surface-value'

/** A value that every part and page of the applet's surface shares. It is undefined until it has been read. */
export function useValue<Value = unknown>(name: string) {
  const frame = useFrame()
  const shared = surfaceValueOf(frame, name)
  useEffect(() => shared.join(), [shared])
  const { data } = useQuery(
    { queryKey: shared.queryKey, queryFn: () => shared.read(), staleTime: Number.POSITIVE_INFINITY },
    frame.queryClient,
  )
  const set = useCallback((value: Value) => shared.set(value), [shared])
  return [data as Value | null | undefined, set] as const
}
