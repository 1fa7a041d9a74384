// The ready dialogs, as pages use them: their code is one chunk, which comes with the first opening of any.
import type { ComponentProps, ComponentType } from 'react'
import { deferredDialog } from '../deferred-dialog'

export type { AuthGateDialogProps } from './auth-gate-dialog'
export type { ClipboardFallbackDialogProps } from './clipboard-fallback-dialog'
export type { EmailInputDialogProps } from './email-input-dialog'
export type { SandboxGateDialogProps } from './sandbox-gate-dialog'
export type { ScopeItem, ScopeMismatchDialogProps } from './scope-mismatch-dialog'
export type { TextInputDialogProps } from './text-input-dialog'
export type { ValuePromptsAnswers, ValuePromptsRequest } from './use-value-prompts'
export type { ValuePromptsDialogProps } from './value-prompts-dialog'

/**
 * Only a type, so it vanishes from the built code and does not load the chunk.
 */
type Chunk = typeof import('./chunk')

/**
 * The caller says how to read whether a dialog is open, since some take `isOpen` and others
 * `open`. The name must be an export of the chunk, as it is also the key by which the component is
 * looked up.
 */
function fromChunk<Name extends keyof Chunk>(name: Name, isOpen: (props: ComponentProps<Chunk[Name]>) => boolean) {
  type Props = ComponentProps<Chunk[Name]> & object
  // The import stands inside the function, so the chunk is not requested until that function is
  // called. Later calls get the same module.
  return deferredDialog<Props>(name, async () => (await import('./chunk'))[name] as ComponentType<Props>, isOpen)
}

/**
 * The mark lets a bundler drop a dialog that no page uses. Without it, a call at the top level
 * counts as a possible side effect and stays.
 */
export const AuthGateDialog = /* @__PURE__ */ fromChunk('AuthGateDialog', ({ isOpen }) => isOpen)
export const ClipboardFallbackDialog = /* @__PURE__ */ fromChunk('ClipboardFallbackDialog', ({ open }) => open)
export const EmailInputDialog = /* @__PURE__ */ fromChunk('EmailInputDialog', ({ isOpen }) => isOpen)
export const SandboxGateDialog = /* @__PURE__ */ fromChunk('SandboxGateDialog', ({ open }) => open)
export const ScopeMismatchDialog = /* @__PURE__ */ fromChunk('ScopeMismatchDialog', ({ open }) => open)
export const TextInputDialog = /* @__PURE__ */ fromChunk('TextInputDialog', ({ open }) => open)
export const ValuePromptsDialog = /* @__PURE__ */ fromChunk('ValuePromptsDialog', ({ open }) => open)
