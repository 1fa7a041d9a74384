import { useOpenSmartCodeEditorWindow } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { editorLanguageOf } from '../languages/code-languages'
import { type AiEdit, loadCodeEditorAgents } from './use-ai-edit-rows'

interface EditedCode {
  readonly code: string
  readonly language: string | undefined
  /** Takes the edited code; missing where the code can't be changed. */
  readonly onCodeChange?: (code: string) => void
}

/** Hands the code to an agent in the host's code editor; nothing without a host that has one. */
export function useEditorWindow({ code, language, onCodeChange }: EditedCode) {
  const openWindow = useOpenSmartCodeEditorWindow()
  if (!openWindow) return undefined
  return async ({ mandateKey, title }: AiEdit): Promise<void> => {
    const agent = (await loadCodeEditorAgents()).agentForPromptKey(mandateKey)
    openWindow({
      agents: [agent],
      defaultPickerMandateKey: agent.mandateKey,
      initialCode: code,
      language: editorLanguageOf(language),
      title,
      ...(onCodeChange && { onCodeChange }),
    })
  }
}
