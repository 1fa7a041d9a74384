/*
 * Saves code through the host, either by opening its save overlay or by storing a snippet and
 * opening it in the code editor. An action is present in the result only if the host provides for
 * it, so callers can tell from its absence what not to show. Blank code is ignored by both, and a
 * failed save ends in a toast instead of a rejection.
 */
import { toast } from '@quendal/kit/notify'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { useOpenOverlay, useSaveAndOpenInCodeEditor } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useRef, useState } from 'react'
import { languageFileExtension } from '../../source/code-languages'

const CHAT_CAPTURES_FOLDER = 'Chat Captures'

interface CodeSaveActions {
  /** Each is nothing where the host offers no place for it. */
  readonly saveToCode?: () => void
  readonly openInEditor?: () => Promise<void>
  readonly isOpeningInEditor: boolean
}

export function useCodeSaveActions({ code, language }: { code: string; language?: string }): CodeSaveActions {
  const openOverlay = useOpenOverlay()
  const saveAndOpen = useSaveAndOpenInCodeEditor()
  const [isOpeningInEditor, setOpening] = useState(false)
  const running = useRef(false)
  const isBlank = code.trim() === ''

  const saveToCode = () => {
    if (isBlank) return
    const data = { initialContent: code, initialLanguage: language || 'plaintext', defaultFolderId: null }
    openOverlay?.({ overlayId: 'saveToCode', data })
  }

  async function openInEditor(): Promise<void> {
    // The ref stops a second call made before the opening state has been rendered.
    if (isBlank || running.current || !saveAndOpen) return
    running.current = true
    setOpening(true)
    // Taken once, so that name and metadata agree. In the name, 2031-05-06T07:08:09.123Z becomes
    // 2031-05-06T07-08-09: colons and dots turn into dashes, and 19 characters end at the seconds.
    const savedAt = new Date().toISOString()
    try {
      await saveAndOpen({
        name: `snippet-${savedAt.replaceAll(/[:.]/g, '-').slice(0, 19)}.${languageFileExtension(language ?? '')}`,
        language,
        content: code,
        folderName: CHAT_CAPTURES_FOLDER,
        tags: ['chat-capture'],
        metadata: { source: 'chat-code-block', savedAt },
      })
    } catch (failure) {
      console.error('[code-actions] open-in-editor failed', failure)
      const description = textFieldOf(failure, 'message')
      toast.error('Could not save the code', description ? { description } : undefined)
    } finally {
      running.current = false
      setOpening(false)
    }
  }

  return { ...(openOverlay && { saveToCode }), ...(saveAndOpen && { openInEditor }), isOpeningInEditor }
}
