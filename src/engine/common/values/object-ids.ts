/**
 * Numbers for objects, by which those speak of them who can't hold them: a debugger, or a compiled engine. An id is never given twice.
 * Whoever relies on getting its object back holds it for that time.
 */
export class ObjectIds {
    private readonly objects = new Map<number, WeakRef<object>>();
    private readonly ids = new WeakMap<object, number>();
    private readonly collected = new FinalizationRegistry<number>(id => this.objects.delete(id));
    private readonly held = new Map<number, { object: object; count: number }>();
    private nextId = 1;

    getId(object: object): number {
        let id = this.ids.get(object);
        if (id === undefined) {
            id = this.nextId++;
            this.ids.set(object, id);
            this.objects.set(id, new WeakRef(object));
            this.collected.register(object, id);
        }
        return id;
    }

    getObject(id: number): object | undefined {
        return this.objects.get(id)?.deref();
    }

    hold(id: number): void {
        const holder = this.held.get(id);
        const object = this.getObject(id);
        if (holder) holder.count++;
        else if (object) this.held.set(id, { object, count: 1 });
    }

    release(id: number): void {
        const holder = this.held.get(id);
        if (holder && --holder.count === 0) this.held.delete(id);
    }
}
