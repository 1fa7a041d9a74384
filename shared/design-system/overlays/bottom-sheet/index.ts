export { BottomSheet, type BottomSheetProps } from './bottom-sheet'
export { BottomSheetBody, BottomSheetFooter, BottomSheetHeader, BottomSheetHeaderAction, BottomSheetRow } from './parts'
export { SHORT_SHEET_SHARE, type SheetMeasure, useShortSheet } from './use-short-sheet'
