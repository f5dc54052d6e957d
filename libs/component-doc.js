/*
 * Folds the groups of properties in the documentation of a component. It needs nothing but the page, because generated pages hold it
 * as one line: so there are no comments behind code, and every statement ends with a semicolon.
 */

/* Calls back for events of elements that match the selector, also of those that come later. */
function live(eventType, elementQuerySelector, cb) {
    document.addEventListener(eventType, function (event) {
        var elements = Array.prototype.slice.call(document.querySelectorAll(elementQuerySelector));
        var element = event.target;
        while (element && elements.indexOf(element) === -1) {
            element = element.parentElement;
        }
        if (element) {
            cb.call(element, event);
        }
    });
}

live('click', '.Brivon_Component_Documentation_PropertiesGroup h3', function (event) {
    event.preventDefault();
    this.parentElement.classList.toggle('collapsed');
});
