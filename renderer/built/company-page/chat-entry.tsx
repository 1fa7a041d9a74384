import type { BuiltBridge } from '@quendal/bridges/contract'
import { Button } from '@quendal/design-system/control-button'
import { MessageCircleGlyph } from '@quendal/icons/glyphs'
import { useEffect, useState } from 'react'

interface ChatEntryProps {
  bridge: Partial<Pick<BuiltBridge, 'chatOn' | 'openChat'>> | null | undefined
}

/** Opens the app's chat, where the app has one. */
export function ChatEntry({ bridge }: ChatEntryProps) {
  const [isOn, setIsOn] = useState(false)
  useEffect(() => {
    let isMounted = true
    setIsOn(false)
    bridge?.chatOn?.().then(
      (answer) => isMounted && setIsOn(answer === true),
      (failure) => console.error("[company page] whether the app's chat is on could not be read:", failure),
    )
    return () => {
      isMounted = false
    }
  }, [bridge])

  if (!isOn || !bridge?.openChat) return null
  const open = () => {
    bridge.openChat?.().catch((failure) => console.error('[company page] the chat could not be opened:', failure))
  }
  return (
    <div data-portal-chat="" className="flex justify-center p-6">
      <Button variant="outline" icon={<MessageCircleGlyph size={16} />} onClick={open}>
        Chat
      </Button>
    </div>
  )
}
