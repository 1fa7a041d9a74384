export { growingThinking } from './growing'
export { type SplitThinking, splitThinking, strayReasoningClosers, stripThinking } from './split'
