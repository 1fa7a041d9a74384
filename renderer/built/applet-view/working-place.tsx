import type { AppletChannel, AppletSource } from '@quendal/applets/contract'
import type { OrganizationContext } from '@quendal/auth/organization'
import { cn } from '@quendal/design-system/cn'
import { OrganizationChip } from '@quendal/design-system/organization-chip'
import { useIsMobile } from '@quendal/kit/media-query'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { OrganizationSwitch } from '../organization-switch'

export interface WorkingPlaceProps {
  /** That of the applet in view; null when it could not be opened, and nothing until that is known. */
  home: string | null | undefined
  applet: Pick<AppletChannel, 'record'> | null | undefined
  organization: OrganizationContext
}

/** Of a stranger's applet: its visitors get tables of their own for these, in the organization that they work in. */
const takesRows = (source: AppletSource) =>
  'new_table' in source || ('table_id' in source && source.visitors?.rows !== true)

function useTakesRows(applet: WorkingPlaceProps['applet']): boolean {
  const [taking, setTaking] = useState<typeof applet>()
  useEffect(() => {
    applet?.record().then(
      ({ sources }) => sources.some(takesRows) && setTaking(applet),
      // Then the applet shows nothing, and says why.
      () => undefined,
    )
  }, [applet])
  return Boolean(applet) && taking === applet
}

/**
 * In which organization the applet in view works. Those of the person's own organizations work at home, wherever else
 * the person works now. For a stranger's applet they choose where it saves for them, and who pays.
 */
export function WorkingPlace({ home, applet, organization }: WorkingPlaceProps) {
  const { memberships, organizationId } = useSyncExternalStore(organization.subscribe, organization.snapshot)
  const takesRows = useTakesRows(applet)
  const isNarrow = useIsMobile()
  const own = memberships.find(({ id }) => id === home)
  // Its room is kept while nothing is known, so that the applet stays where it is.
  const room = memberships.length > 0 && 'min-h-control'
  return (
    <header className={cn('mt-2 flex shrink-0 items-center justify-end gap-1 px-3', room)}>
      {own && <OrganizationChip size={isNarrow ? 'mark' : 'header'} organization={own} className="px-2" />}
      {/* Whoever writes a note in somebody else's applet would take it for their own. Screen readers say it as it comes. */}
      {!own && (
        <p role="status" className="min-w-0 text-end text-footnote text-muted-foreground">
          {takesRows && organizationId && 'Colleagues can read what you save here.'}
        </p>
      )}
      {!own && home !== undefined && <OrganizationSwitch organization={organization} inLetters />}
    </header>
  )
}
