import * as P from '#protocol'
import { getRequester } from '../../identity/requester.ts'
import { assertIsQualifiedOrder, Order } from '../../model/creatables/order.ts'
import { useAccountStore } from '../account.ts'
import { entityStore, setAll } from '../entityStore.ts'
import { read } from '../../requests/retry.ts'

export function orderStorePart() {
  const { map: orders, ops } = entityStore('Order', { check: assertIsQualifiedOrder, model: Order, create: 'store' })
  async function requestMyOrders(): Promise<void> {
    if (useAccountStore().activeAccount) setAll((await read(P.CommerceGetOrders, getRequester())).values, ops.setOrder)
  }
  return { orders, operations: { ...ops, requestMyOrders } }
}
