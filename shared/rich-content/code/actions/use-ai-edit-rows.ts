/*
 * Builds the menu rows that hand code to an editing agent. The list of agents is a separate chunk,
 * loaded when a component first has somebody to hand an edit to, and then shared by all components
 * through the module's variables. Until it has arrived there are no rows.
 */
import { BrainGlyph, CodeGlyph, PaintbrushGlyph } from '@quendal/icons/glyphs'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { ownValue } from '@quendal/kit/own-value'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useEffect, useState } from 'react'

type AgentsModule = typeof import('./editor-agents')

let agents: AgentsModule | undefined
let loading: Promise<AgentsModule> | undefined

/** Loads the agents once. After a failure the next call tries again. */
export function loadCodeEditorAgents(): Promise<AgentsModule> {
  // Calls made during or after a load share its promise, so the chunk is requested once.
  loading ??= loadChunk(() => import('./editor-agents')).then(
    (module) => {
      agents = module
      return module
    },
    (failure: unknown) => {
      loading = undefined
      throw failure
    },
  )
  return loading
}

function useCodeEditorAgents(wanted: boolean): AgentsModule | undefined {
  // Starts from what is already loaded, so a component mounted later has its rows in the first
  // render.
  const [loaded, setLoaded] = useState(() => agents)
  useEffect(() => {
    if (!wanted || loaded) return
    // Without the agents their rows stay away.
    loadCodeEditorAgents().then(setLoaded, () => {})
  }, [wanted, loaded])
  return loaded
}

const GLYPHS: Readonly<Record<string, MenuItem['icon']>> = {
  'code_editor.code_edit': CodeGlyph,
  'code_editor.dynamic_context_edit': BrainGlyph,
  'code_editor.prompt_app_ui_edit': PaintbrushGlyph,
}

export interface AiEdit {
  readonly mandateKey: string
  readonly title: string
}

const NO_KEYS: readonly string[] = []

/** A row for each agent that can edit code; none without somebody to hand the edit to. */
export function useAiEditRows(onAiEdit?: (edit: AiEdit) => void, customKeys = NO_KEYS): MenuItem[] {
  const module = useCodeEditorAgents(onAiEdit !== undefined)
  if (!onAiEdit || !module) return []
  const offered = [
    module.GENERIC_CODE_EDITOR_AGENT,
    module.DYNAMIC_CONTEXT_CODE_EDITOR_AGENT,
    ...customKeys.map(module.agentForPromptKey),
  ]
  // The set drops repeats by identity, which works because agentForPromptKey returns the same
  // constants. An unknown key gives the generic agent, which is already first in the list, and so
  // adds no row.
  return [...new Set(offered)].map(({ mandateKey, name }) => ({
    key: `ai-${mandateKey}`,
    icon: ownValue(GLYPHS, mandateKey),
    label: name,
    category: 'AI',
    showToast: false,
    action: () => onAiEdit({ mandateKey, title: name }),
  }))
}
