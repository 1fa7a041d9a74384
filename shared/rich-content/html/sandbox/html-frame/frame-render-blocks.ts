import type { RenderBlockHoles } from '../render-blocks/holes'
import type { OutboundHoleMessage } from '../render-blocks/messages'

type Send = (message: OutboundHoleMessage) => void

/** Holds the function that carries messages into the framed page, while there is one. */
export interface SenderHolder {
  current: Send | undefined
}

/** How whoever carries messages between a framed page and its frame reaches the frame's holes. */
export interface FrameRenderBlocks {
  /** Takes a message of the framed page; false when it is none of holes. */
  receive(type: string, payload: unknown): boolean
  /** From now on messages go this way into the framed page. The returned function ends it. */
  attach(send: Send): () => void
}

export function frameRenderBlocks(
  holes: RenderBlockHoles,
  sender: SenderHolder,
  layout: () => OutboundHoleMessage,
): FrameRenderBlocks {
  return {
    receive: holes.receive,
    attach(send) {
      sender.current = send
      send(layout())
      return () => {
        if (sender.current === send) sender.current = undefined
        holes.closeAll()
      }
    },
  }
}
