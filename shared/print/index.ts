// All names that belong to printing a page. The application itself imports the one module that it needs; printed markdown,
// formulas and captures have modules of their own, which load when they are first used.

export { type CaptureEngine, loadCaptureEngine, markdownToPdfBlob } from './capture'
export { FLASHCARDS_PRINT_META, flashcardsPrinter } from './flashcards'
export {
  defaultSettingValues,
  type Printer,
  type PrintHtml,
  PrintOptionsDialog,
  type PrintOptionsDialogProps,
  type PrintSetting,
  type PrintTrigger,
  type PrintVariant,
  type SettingValue,
  type SettingValues,
  settingsForVariant,
  usePrintTrigger,
} from './options'
export {
  fitTextScript,
  mathStylesheet,
  openPrintWindow,
  type PrintBlock,
  type PrintHost,
  type PrintOutcome,
  type PrintTarget,
  printBlockHtml,
  printPageHtml,
  registerPrintHost,
  reservePrintWindow,
  withMathStylesheet,
} from './page'
export { PRINT_SCHEMA, sanitizeCss, sanitizePrintHtml } from './safe-html'
export { PrintViewHost } from './view'
