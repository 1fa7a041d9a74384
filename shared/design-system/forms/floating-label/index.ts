export { FLOATING_LABEL_MARGIN_CLASS, FloatingLabel, type FloatingLabelProps } from './floating-label'
