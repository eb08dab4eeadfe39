import { isConnectionLoss } from '../util/describeError.ts'
import { connectionIsBack, connectionPhase } from './phase.ts'

/**
 * Does work that can be done twice, such as loading: when it ends with its connection, it begins anew on the next one.
 */
export async function throughOutages<T>(work: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await work()
    } catch (error) {
      if (!isConnectionLoss(error) || connectionPhase.value === 'online') throw error
    }
    await connectionIsBack()
  }
}
