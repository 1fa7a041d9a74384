import { OrganizationMark, type OrganizationMarkProps } from '@quendal/design-system/organization-mark'
import { useEffect, useState } from 'react'

/** A company's letters stand until its logo has arrived, which on a bad network may be never. */
export function CompanyMark({ logoUrl, ...props }: OrganizationMarkProps) {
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
  return <OrganizationMark logoUrl={remote && remote !== arrived ? null : logoUrl} {...props} />
}
