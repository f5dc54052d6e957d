/** In a project of parts for others, pieces of flows lie on this page. No device shows it. */
export const FLOW_FRAGMENT_PAGE_NAME = '$FlowFragment';
