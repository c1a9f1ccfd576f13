interface BrandedNavigator extends Navigator {
  userAgentData?: { getHighEntropyValues(hints: string[]): Promise<{ platformVersion?: string }> };
}

/** Such as 13. Newer web views name a fixed version in their user agent, and tell the true one when asked. */
export async function androidVersion(): Promise<number> {
  const { userAgent, userAgentData } = navigator as BrandedNavigator;
  const told = await userAgentData?.getHighEntropyValues(['platformVersion']).catch(() => undefined);
  return parseInt(told?.platformVersion || (/Android (\d+)/.exec(userAgent)?.[1] ?? ''));
}
