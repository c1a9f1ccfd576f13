/** Takes a page that another one lies on off its stack, so that the way back leads past it. */
export async function skipOnWayBack(page: HTMLElement): Promise<void> {
  const stack = page.closest('ion-nav');
  if (!stack) return;
  for (let place = 0; ; place++) {
    const view = await stack.getByIndex(place);
    if (!view) return;
    if (view.element === page) return void (await stack.removeIndex(place));
  }
}
