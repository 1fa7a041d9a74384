/*
 * Wraps both field dialogs so that their code is imported on demand; each wrapper's last function
 * tells from the props whether its dialog is open.
 */
import { deferredDialog } from '@quendal/design-system/deferred-dialog'
import type { ExpandFieldDialogProps, VoiceProtectionDialogProps } from './field-dialogs'

const load = () => import('./field-dialogs')

export const ExpandFieldDialog = deferredDialog<ExpandFieldDialogProps>(
  'ExpandFieldDialog',
  async () => (await load()).ExpandFieldDialog,
  ({ open }) => open,
)

export const VoiceProtectionDialog = deferredDialog<VoiceProtectionDialogProps>(
  'VoiceProtectionDialog',
  async () => (await load()).VoiceProtectionDialogBody,
  ({ voice }) => voice.showProtectionDialog,
)
