import { unwrapResult } from '@quendal/data/query'
import { useToday } from '@quendal/design-system/relative-time'
import { ownZone } from '@quendal/kit/format-time/wall-time'
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useFrame } from '../frame/context'
import { frameKey } from '../frame/keys'
import { type BusinessTime, type BusinessTimeStatus, businessTimeIn } from './business-time'

/** Days and times where the organization works, wherever the person is. */
export function useBusinessTime(): BusinessTime {
  const { channel, queryClient, attached } = useFrame()
  const canRead = attached && channel.businessZone !== undefined
  const { data, isError, refetch } = useQuery(
    {
      queryKey: [...frameKey(channel), 'businessZone'],
      queryFn: async () => {
        const read = await channel.businessZone?.()
        return read ? unwrapResult(read) : { zone: null }
      },
      enabled: canRead,
      staleTime: Number.POSITIVE_INFINITY,
      retry: false,
    },
    queryClient,
  )
  useEffect(
    () => (canRead ? channel.onBusinessZoneChanged?.(() => void refetch()) : undefined),
    [canRead, channel, refetch],
  )

  function statusNow(): BusinessTimeStatus {
    if (!canRead || (isError && !data)) return 'failed'
    if (!data) return 'reading'
    return data.zone ? 'set' : 'unset'
  }
  const time = businessTimeIn(statusNow(), data?.zone)
  // Whoever shows what there is today shows it anew on the next day.
  useToday(time.zone ?? ownZone())
  return time
}
