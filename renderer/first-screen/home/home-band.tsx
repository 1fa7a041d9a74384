import { WelcomeArtPanel, WindowDragStrip } from '@quendal/auth/welcome'
import type { FirstScreenBridge } from '@quendal/bridges/contract'
import { KitButton } from '../../pieces/button'
import { KitText } from '../../pieces/text'
import { reported } from '../../reported'
import { Account } from '../account'

interface HomeBandProps {
  bridge: FirstScreenBridge
  email: string | null
  canBuild: boolean
}

export function HomeBand({ bridge, email, canBuild }: HomeBandProps) {
  return (
    // With large text, the words need the room of the orbit. The apps need that of the band, which would take half the window.
    <header data-home-band="" className="@container relative isolate h-[208px] @max-[44rem]:h-32">
      <WelcomeArtPanel compact className="size-full @max-[44rem]:*:[.art-orbit]:hidden" />
      <WindowDragStrip />
      <div className="absolute inset-0 z-10 flex flex-col justify-between px-7 pt-[14px] pb-[20px]">
        <div className="flex justify-end">{email && <Account bridge={bridge} email={email} on="band" />}</div>
        <div className="flex items-end justify-between gap-4">
          <div data-band-words="" className="flex min-w-0">
            <KitText as="h1" data-heading="" variant="title-large" truncate className="tracking-tight">
              My Orvek
            </KitText>
          </div>
          <div data-band-actions="" className="flex">
            {canBuild && (
              <KitButton
                data-action="new-app"
                variant="primary"
                size="lg"
                onClick={reported(() => bridge.page('new_app'))}
              >
                New App
              </KitButton>
            )}
          </div>
        </div>
      </div>
    </header>
  )
}
