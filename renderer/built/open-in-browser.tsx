import { openOutbound } from '@quendal/kit/outbound'
import { settings } from '@quendal/settings'
import { KitButton } from '../pieces/button'

/** Leads to the same place on the web site. */
export const OpenInBrowser = ({ place }: { place: string }) => (
  <KitButton size="sm" onClick={() => openOutbound(new URL(place, settings.web))}>
    Open in Browser
  </KitButton>
)
