import { useHostHook } from '@quendal/kit/host-hook'
import { type EntityRef, plainLinkText } from '@quendal/records/entity-refs'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import type { HostCapabilities } from '@quendal/rich-content/store'
import { readHostCapability, useHostCapability } from '@quendal/rich-content/store'
import type { ReactNode } from 'react'
import { EntityRefChip } from './entity-ref-chip'

const useNoTitle: HostCapabilities['useRecordTitle'] = () => undefined

/** A link in prose that leads to one of the platform's own records. */
export function OwnResourceChip({ hit, children }: { hit: EntityRef; children?: ReactNode }) {
  const { token, id, href, label } = hit
  const useRecordTitle = useHostHook(() => readHostCapability('useRecordTitle'), useNoTitle)
  const record = useRecordTitle(token, id)
  const opensRecordInPlace = useHostCapability('opensRecordInPlace')
  const opener = useUnifiedBlocks() ? opensRecordInPlace?.(token) : undefined
  const name = record?.title || plainLinkText(children) || label || record?.fallback || 'Record'
  return (
    <span data-own-resource={token} className="inline-flex min-w-0 max-w-full text-[0.9375em]">
      <EntityRefChip
        token={token}
        id={id}
        name={name}
        wrap="words"
        href={href}
        {...(opener ? { onOpen: () => opener(id, name) } : { openInNewTab: true })}
      />
    </span>
  )
}
