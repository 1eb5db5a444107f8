import { inject } from '@angular/core';
import type { AppInfo } from '@framework/frame/toolbar/app-info';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** For the layout and its parts, which the portal creates only after it has set this. */
export function injectAppInfo(): AppInfo {
  const info = inject(ToolbarService).getAppInfo();
  if (!info) throw new Error('The layout needs AppInfo before it is created');
  return info;
}
