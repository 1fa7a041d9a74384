export {
  ArrowLeftIcon15,
  CheckIcon15,
  ChevronDownIcon15,
  ChevronLeftIcon15,
  ChevronRightIcon15,
  ChevronUpIcon15,
  Cross2Icon15,
  DotsHorizontalIcon15,
  DoubleArrowUpIcon15,
  EnterIcon15,
  EnvelopeClosedIcon15,
  ExternalLinkIcon15,
  FileTextIcon15,
  LockClosedIcon15,
  MagnifyingGlassIcon15,
  MinusIcon15,
  PersonIcon15,
  PlusIcon15,
} from './copied.generated'
export { type Icon15, type Icon15Props, icon15Props } from './create-icon-15'
export { DragHandleDotsIcon15 } from './drawn'
