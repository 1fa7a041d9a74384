import { describeBehaviour } from '../testing/behaviour'
import { realSide } from '../testing/real-side'

describeBehaviour(realSide())
