import { useTemplateRef } from 'vue'

interface DrawerLike {
  open(): void
  close(): void
}

/** Opens and closes the drawer that the template names so. */
export function useDrawerControls(name: string) {
  const drawer = useTemplateRef<DrawerLike>(name)
  return { drawer, open: () => drawer.value?.open(), close: () => drawer.value?.close() }
}
