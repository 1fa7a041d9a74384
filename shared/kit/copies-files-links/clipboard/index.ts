export { copyWhenRead, copyWithNotice, notifyCopyResult } from './copy-with-notice'
export {
  copyImageToClipboard,
  copyImageWithText,
  type ImageSource,
  type ImageWithText,
} from './image'
export { createNotifyingCopier, type NotifyingCopyOptions } from './notifying-copier'
export { copyRichToClipboard, type RichCopy, type RichCopyOptions } from './rich'
export { type CopyNotify, type CopyOptions, type CopyTextOptions, copyTextToClipboard } from './text'
export { type Clipboard, type ClipboardOptions, type CopyKind, useClipboard } from './use-clipboard'
