/*
 * Hands the host's add-ons down to writing fields through a shared context, and fills gaps with
 * fallbacks when a field resolves them.
 */
import { useHostHook } from '@quendal/kit/host-hook'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, useContext } from 'react'
import { consoleNotify, doNothing, noAudioSettings, noVoice } from './fallbacks'
import type { WritingFieldAddOns } from './types'

/**
 * The default is an empty record, so a field outside a provider finds no add-ons instead of
 * failing.
 */
const AddOnsContext = sharedContext<WritingFieldAddOns>('@quendal/design-system/writing-field-add-ons', {})

export function WritingFieldAddOnsProvider({ addOns, children }: { addOns: WritingFieldAddOns; children: ReactNode }) {
  return <AddOnsContext value={addOns}>{children}</AddOnsContext>
}

export const useWritingFieldAddOns = (): WritingFieldAddOns => useContext(AddOnsContext)

function useResolvedAddOns(addOns: WritingFieldAddOns) {
  // Hooks must not change between draws, so their choice is held; notify is a plain object and is
  // read anew each time.
  return {
    useVoice: useHostHook(() => addOns.useVoice, noVoice),
    useFormatting: useHostHook(() => addOns.useFormatting, doNothing),
    useOpenAudioSettings: useHostHook(() => addOns.useOpenAudioSettings, noAudioSettings),
    notify: addOns.notify ?? consoleNotify,
  }
}

/** A hook, despite its name: the host's add-ons or their fallbacks, as chosen at the component's first draw. */
export const resolveWritingFieldAddOns = useResolvedAddOns
