// Where the design system draws text entry, a host may put writing fields of its own, with a microphone for instance.

import { Input } from '@quendal/design-system/fields'
import { Textarea } from '@quendal/design-system/textarea'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentProps, type ComponentType, type ReactNode, use, useEffect } from 'react'
import { STAND_IN_UNCONFIGURED, warnStandInOnce } from '../base/host-fallback'

export type WritingBox = ComponentType<ComponentProps<'textarea'>>
type WritingInput = ComponentType<Omit<ComponentProps<'input'>, 'size' | 'width'>>

/**
 * Null means that no provider is mounted; the hooks at the end then choose the plain component.
 */
const BoxContext = sharedContext<WritingBox | null>('@quendal/design-system/writing-box', null)
const InputContext = sharedContext<WritingInput | null>('@quendal/design-system/writing-input', null)

const PlainBox: WritingBox = (props) => {
  // Warning from an effect keeps the drawing itself free of side effects, and the empty list
  // limits it to mounting.
  useEffect(() => {
    warnStandInOnce(
      'writing-box',
      'A multi-line writing box drew as a plain Textarea (no mic, no read-aloud): the host did not mount <WritingBoxProvider Box={...}>.',
    )
  }, [])
  // The mark follows the spread, so a caller's props cannot replace it.
  return <Textarea {...props} data-writing-box-host={STAND_IN_UNCONFIGURED} />
}

const PlainInput: WritingInput = (props) => {
  useEffect(() => {
    warnStandInOnce(
      'writing-input',
      'A one-line writing input drew as a plain Input (no mic, no read-aloud): the host did not mount <WritingInputProvider Box={...}>.',
    )
  }, [])
  return <Input {...props} data-writing-box-host={STAND_IN_UNCONFIGURED} />
}

export function WritingBoxProvider({ Box, children }: { Box: WritingBox; children?: ReactNode }) {
  return <BoxContext value={Box}>{children}</BoxContext>
}

export function WritingInputProvider({ Box, children }: { Box: WritingInput; children?: ReactNode }) {
  return <InputContext value={Box}>{children}</InputContext>
}

export const useWritingBox = (): WritingBox => use(BoxContext) ?? PlainBox
export const useWritingInput = (): WritingInput => use(InputContext) ?? PlainInput
