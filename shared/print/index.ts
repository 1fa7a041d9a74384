// The application itself imports the one module that it needs. All names stand here for stored code.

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
