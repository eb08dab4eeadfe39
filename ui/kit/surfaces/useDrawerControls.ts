import { useTemplateRef } from 'vue'

interface DrawerLike {
  open(): void
  close(): void
}

/** Returns functions that open and close the drawer with this template ref. */
export function useDrawerControls(name: string) {
  const drawer = useTemplateRef<DrawerLike>(name)
  return { drawer, open: () => drawer.value?.open(), close: () => drawer.value?.close() }
}
