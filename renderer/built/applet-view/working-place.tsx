import type { AppletChannel } from '@quendal/applets/contract'
import type { OrganizationContext } from '@quendal/auth/organization'
import { cn } from '@quendal/design-system/cn'
import { OrganizationChip } from '@quendal/design-system/organization-chip'
import { useIsMobile } from '@quendal/kit/media-query'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { OrganizationSwitch } from '../organization-switch'

interface WorkingPlaceProps {
  /** The applet in view; null when it could not be opened, and nothing until that is known. */
  channel: AppletChannel | null | undefined
  organization: OrganizationContext
}

/**
 * In which organization the applet in view works. Those of the person's own organizations work at home, wherever else
 * the person works now. For a stranger's applet they choose where it saves for them, and who pays.
 */
export function WorkingPlace({ channel, organization }: WorkingPlaceProps) {
  const { memberships } = useSyncExternalStore(organization.subscribe, organization.snapshot)
  const home = useHomeOf(channel)
  const isNarrow = useIsMobile()
  const own = memberships.find(({ id }) => id === home)
  // Its room is kept while nothing is known, so that the applet stays where it is.
  const room = memberships.length > 0 && 'min-h-control'
  return (
    <header className={cn('mt-2 flex shrink-0 items-center justify-end px-3', room)}>
      {own && <OrganizationChip size={isNarrow ? 'mark' : 'header'} organization={own} className="px-2" />}
      {!own && home !== undefined && <OrganizationSwitch organization={organization} />}
    </header>
  )
}

/** The organization that an applet is from; null when that cannot be read, and nothing until it is. */
function useHomeOf(channel: AppletChannel | null | undefined): string | null | undefined {
  const [home, setHome] = useState<string | null>()
  useEffect(() => {
    if (!channel) return setHome(channel)
    let isWanted = true
    channel.record().then(
      ({ organizationId }) => isWanted && setHome(organizationId),
      () => isWanted && setHome(null),
    )
    return () => {
      isWanted = false
    }
  }, [channel])
  return home
}
