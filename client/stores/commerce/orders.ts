import { assertIsQualifiedOrder, Order } from '../../model/creatables/order.ts'
import { unbuilt } from '../../unbuilt.ts'
import { entityStore } from '../core.ts'

export function orderStorePart() {
  const { map: orders, ops } = entityStore('Order', { check: assertIsQualifiedOrder, model: Order, create: 'store' })
  const requestMyOrders: () => Promise<void> = unbuilt
  return { orders, operations: { ...ops, requestMyOrders } }
}
