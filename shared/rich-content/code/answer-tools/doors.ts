import { ownValue } from '@quendal/kit/own-value'
import { readHostCapability, readHostLayer } from '../../host/store'
import type { CodeBlockEntry, CodeRunResult } from './code-block-entry'
import type { RichDocumentActionContext } from './registry'

interface CodeFile {
  readonly name: string
  readonly language: string
  readonly content: string
}

/** What a host can do with code. Rows whose door is missing are never shown. */
export interface CodeBlockDoors {
  openInEditor?(file: CodeFile & { path: string; title: string }, context: RichDocumentActionContext): unknown
  /** Answers whether it saved. */
  saveToScratch?(file: CodeFile, context: RichDocumentActionContext): unknown
  runInSandbox?(run: { sandboxId: string; language: string; code: string }): Promise<CodeRunResult | null | undefined>
  /** The chat's sandbox, asked for when the person runs something. */
  sandboxAtPress?(block: CodeBlockEntry): Promise<string | null | undefined>
  /**
   * The chat's sandbox as far as it is known before anybody presses: null when there is none, nothing when that isn't
   * known.
   */
  sandboxNow?(block: CodeBlockEntry, context: RichDocumentActionContext): string | null | undefined
  runLocally?(run: { language: string; command: string; code: string }): Promise<CodeRunResult>
  /** Said when nothing can run the code. */
  readonly noSandboxLine?: string
  /** For doors whose answers change. */
  subscribe?(listener: () => void): () => void
}

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    codeBlockDoors(): CodeBlockDoors | null | undefined
  }
}

export function readCodeBlockDoors(): CodeBlockDoors {
  const [usual, ofApp] = (['default', 'app'] as const).map((layer) => readHostLayer('codeBlockDoors', layer)?.())
  if (usual || ofApp) return { ...usual, ...ofApp }
  return readHostCapability('codeBlockDoors')?.() ?? {}
}

const PYTHON = 'python3 -'
const NODE = 'node -'
const SHELL = 'bash -s'

const RUNNER_COMMANDS: Readonly<Record<string, string>> = {
  python: PYTHON,
  python3: PYTHON,
  py: PYTHON,
  javascript: NODE,
  js: NODE,
  node: NODE,
  mjs: NODE,
  bash: SHELL,
  sh: SHELL,
  shell: SHELL,
  zsh: SHELL,
}

/** The command that runs code of this language from its input; nothing for any other language. */
export const runnerCommand = (language: string): string | undefined =>
  ownValue(RUNNER_COMMANDS, language.trim().toLowerCase())

/** The sandbox that would run the block: null when none would, nothing when that is decided at the press. */
export function sandboxFor(block: CodeBlockEntry, context: RichDocumentActionContext): string | null | undefined {
  const { runInSandbox, sandboxNow } = readCodeBlockDoors()
  if (!runInSandbox || !runnerCommand(block.language)) return null
  return sandboxNow?.(block, context)
}
