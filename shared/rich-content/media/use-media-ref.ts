import { useMemo } from 'react'
import { useHostCapability } from '../host/store'
import type { MediaRef } from './media-client'
import { classifyPlatformUrl } from './platform-addresses'

/** The platform's file that an address means; nothing for any other address. */
export function useMediaRefFromUrl(address: string | undefined): MediaRef | undefined {
  const shareMediaUrl = useHostCapability('shareMediaUrl')
  return useMemo(() => {
    const file = address ? classifyPlatformUrl(address) : undefined
    if (!file) return undefined
    const { source, mime } = file
    const type = mime ? { mime_type: mime } : {}
    if (source.kind === 'file_id') return { file_id: source.fileId, ...type }
    const url = source.kind === 'share_link' ? shareMediaUrl?.(source.token) : source.url
    return url ? { url, ...type } : undefined
  }, [address, shareMediaUrl])
}
