import { MicGlyph, SettingsGlyph } from '@quendal/icons/glyphs'
import { type RefObject, useState } from 'react'
import type { Dictation } from '../voice/use-dictation'
import type { FieldMenuRowRecord } from './field-menu'

/** Opens and closes the menu behind a field's More button. */
export function useFieldMenu(textRef: RefObject<HTMLElement | null>, onClose?: () => void) {
  const [{ isOpen, fromKeyboard }, setMenu] = useState({ isOpen: false, fromKeyboard: false })
  function close(): void {
    setMenu((last) => ({ ...last, isOpen: false }))
    onClose?.()
  }
  return {
    isOpen,
    /** It then has the rows of all buttons, which the keyboard cannot reach. */
    isOfKeys: isOpen && fromKeyboard,
    openByKeys: () => setMenu({ isOpen: true, fromKeyboard: true }),
    close,
    /** A row's act: the menu closes first. */
    row: (act: () => void) => () => {
      close()
      act()
    },
    popover: {
      open: isOpen,
      onOpenChange: (open: boolean) => (open ? setMenu({ isOpen: true, fromKeyboard: false }) : close()),
      fromKeyboard,
      returnFocus: () => textRef.current?.focus(),
      close,
    },
  }
}

export type FieldMenu = ReturnType<typeof useFieldMenu>

interface VoiceRows {
  readonly voice: boolean
  readonly audio: boolean
  /** Nothing where no host opens them. */
  readonly openAudioSettings: (() => void) | undefined
}

/** The rows that stand for the microphone and its settings. */
export function voiceRows(menu: FieldMenu, dictation: Dictation, shown: VoiceRows): (FieldMenuRowRecord | false)[] {
  const { openAudioSettings } = shown
  return [
    shown.voice && {
      id: 'voice',
      icon: <MicGlyph />,
      label: 'Voice input',
      disabled: dictation.isDisabled,
      onSelect: menu.row(dictation.pressMicrophone),
    },
    shown.audio && {
      id: 'audio-settings',
      icon: <SettingsGlyph />,
      label: 'Audio settings',
      disabled: !openAudioSettings,
      onSelect: menu.row(() => openAudioSettings?.()),
    },
  ]
}
