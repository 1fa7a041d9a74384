import { cn } from '@quendal/design-system/cn'
import { OrganizationMark, type OrganizationMarkProps } from '@quendal/design-system/organization-mark'
import { useEffect, useState } from 'react'

/**
 * A company's letters stand until its logo has arrived, which on a bad network may be never. They wait for a moment, so that
 * none flash where it comes at once.
 */
export function CompanyMark({ logoUrl, className, ...props }: OrganizationMarkProps) {
  const [arrived, setArrived] = useState<string>()
  const remote = logoUrl?.startsWith('data:') ? null : logoUrl
  useEffect(() => {
    if (!remote) return
    const image = new Image()
    image.onload = () => setArrived(remote)
    image.src = remote
    return () => {
      image.onload = null
    }
  }, [remote])
  const isAwaited = Boolean(remote) && remote !== arrived
  return (
    <OrganizationMark
      logoUrl={isAwaited ? null : logoUrl}
      className={cn(isAwaited && 'appear-late', className)}
      {...props}
    />
  )
}
