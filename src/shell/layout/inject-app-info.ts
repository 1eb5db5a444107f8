import { inject } from '@angular/core';
import type { AppInfo } from '@framework/frame/toolbar/app-info';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** Only for the layout and its parts: the portal sets this information before it creates them. */
export function injectAppInfo(): AppInfo {
  const info = inject(ToolbarService).getAppInfo();
  if (!info) throw new Error('The layout needs AppInfo before it is created');
  return info;
}
