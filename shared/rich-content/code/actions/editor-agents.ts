export interface CodeEditorAgent {
  readonly mandateKey: string
  readonly name: string
  /** The variable of its prompt that carries the code. */
  readonly codeVariableKey: string
}

export const GENERIC_CODE_EDITOR_AGENT: CodeEditorAgent = {
  mandateKey: 'code_editor.code_edit',
  name: 'Code Editor',
  codeVariableKey: 'current_code',
}

export const PROMPT_APP_UI_EDITOR_AGENT: CodeEditorAgent = {
  mandateKey: 'code_editor.prompt_app_ui_edit',
  name: 'Prompt App Code Editor',
  codeVariableKey: 'current_code',
}

export const DYNAMIC_CONTEXT_CODE_EDITOR_AGENT: CodeEditorAgent = {
  mandateKey: 'code_editor.dynamic_context_edit',
  name: 'Code Editor (Dynamic Context)',
  codeVariableKey: 'dynamic_context',
}

export const CODE_EDITOR_AGENTS = [
  GENERIC_CODE_EDITOR_AGENT,
  PROMPT_APP_UI_EDITOR_AGENT,
  DYNAMIC_CONTEXT_CODE_EDITOR_AGENT,
] as const

export const GENERIC_AGENT_PICKER = [GENERIC_CODE_EDITOR_AGENT, PROMPT_APP_UI_EDITOR_AGENT] as const
export const PROMPT_APP_AGENT_PICKER = [PROMPT_APP_UI_EDITOR_AGENT, GENERIC_CODE_EDITOR_AGENT] as const

/** By its mandate's key, or by the older key of its prompt. Any other key is that of the generic agent. */
export function agentForPromptKey(key: string): CodeEditorAgent {
  switch (key) {
    case 'prompt-app-ui-editor':
    case PROMPT_APP_UI_EDITOR_AGENT.mandateKey:
      return PROMPT_APP_UI_EDITOR_AGENT
    case 'code-editor-dynamic-context':
    case DYNAMIC_CONTEXT_CODE_EDITOR_AGENT.mandateKey:
      return DYNAMIC_CONTEXT_CODE_EDITOR_AGENT
    default:
      return GENERIC_CODE_EDITOR_AGENT
  }
}
